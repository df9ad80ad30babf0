#pragma once

#include "engine/core/task.h"
#include "platform/api/i_platform_logger.h"

namespace core {
class Workers;
}

namespace platform {

enum class ThreadType : int32_t { Main, Background };

struct DispatchOptions {
  platform::ThreadType ThreadType = platform::ThreadType::Main;
  bool ShouldUseNativeThread = false;  // the work calls into the device's own libraries
};

// Runs the platform's work on the main thread or on a worker, now or later. Thread-safe. Tasks resume on the
// main thread. Dropping a task doesn't stop its work.
//
//   const int64_t memory = co_await threading.Dispatch(ReadMemory, {ThreadType::Background});
class PlatformThreading {
 public:
  explicit PlatformThreading(std::shared_ptr<IPlatformLogger> logger = MakeNullPlatformLogger());

  void SetLogger(std::shared_ptr<IPlatformLogger> logger);

  // If called on the main thread, work for that thread is done before this returns. A token that is cancelled
  // before the function begins keeps it from running.
  template <std::invocable F>
  core::Task<std::invoke_result_t<F&>> Dispatch(F function, DispatchOptions options = {},
                                                const core::CancelToken& token = {}) {
    return Begin(std::nullopt, std::move(function), options, token);
  }

  // Waits in game time, which stands still while the game does. Runs the function in the next frame at the
  // earliest.
  template <std::invocable F>
  core::Task<std::invoke_result_t<F&>> DispatchAfter(int64_t milliseconds, F function,
                                                     DispatchOptions options = {},
                                                     const core::CancelToken& token = {}) {
    return Begin(milliseconds, std::move(function), options, token);
  }

 private:
  using Delay = std::optional<int64_t>;                        // milliseconds
  using Step = std::function<void(std::exception_ptr error)>;  // not called at all when cancelled

  template <class F>
  core::Task<std::invoke_result_t<F&>> Begin(Delay delay, F function, DispatchOptions options,
                                             const core::CancelToken& token) {
    using T = std::invoke_result_t<F&>;
    const core::CompletionSource<T> source;
    auto task = source.GetTask();
    Run(delay, options, token, [source, function = std::move(function)](std::exception_ptr error) mutable {
      if (error) return void(source.Fail(error));
      try {
        if constexpr (std::is_void_v<T>) {
          function();
          source.Complete();
        } else {
          source.Complete(function());
        }
      } catch (...) {
        source.Fail(std::current_exception());
      }
    });
    return task;
  }
  void Run(Delay delay, DispatchOptions options, const core::CancelToken& token, Step step);

  std::shared_ptr<IPlatformLogger> _logger;
  const std::shared_ptr<core::Workers> _workers;
};

}  // namespace platform
