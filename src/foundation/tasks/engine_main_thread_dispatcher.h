#pragma once

#include "engine/core/dispatch_queue.h"
#include "engine/core/task.h"
#include "foundation/tasks/thread_dispatcher.h"

namespace foundation {

// Runs callbacks in the next frame, through the engine's dispatch queue.
class EngineMainThreadDispatcher final : public IThreadDispatcher {
 public:
  // Call once, before the first scene loads. Takes over the callbacks that the LazyDispatcher has kept.
  static void Initialize();
  static const std::shared_ptr<EngineMainThreadDispatcher>& Instance() { return _instance; }

  void Dispatch(Action action) override;
  void DispatchAfter(float seconds, Action action) override;  // of game time

  // Runs the function on the main thread. The returned task ends with its result or error. Null gives an
  // empty task.
  template <std::invocable F>
  core::Task<std::invoke_result_t<F&>> Dispatch(F function) requires(
      !std::is_void_v<std::invoke_result_t<F&>>) {
    if constexpr (std::is_constructible_v<F, std::nullptr_t>)
      if (!function) return {};
    core::CompletionSource<std::invoke_result_t<F&>> source;
    auto task = source.GetTask();
    core::DispatchQueue::Post([source = std::move(source), function = std::move(function)]() mutable {
      try {
        source.Complete(function());
      } catch (...) {
        source.Fail(std::current_exception());
        throw;  // logged like any other callback's
      }
    });
    return task;
  }

  void SetShouldThrow(bool shouldThrow) { core::DispatchQueue::SetShouldThrow(shouldThrow); }

 private:
  static std::shared_ptr<EngineMainThreadDispatcher> _instance;
};

}  // namespace foundation
