#pragma once

namespace foundation {

// Hands callbacks to the main thread, from any thread. Null callbacks are ignored.
class IThreadDispatcher {
 public:
  using Action = std::function<void()>;

  virtual ~IThreadDispatcher() = default;
  virtual void Dispatch(Action action) = 0;
  virtual void DispatchAfter(float seconds, Action action) = 0;
};

// Who dispatches: a LazyDispatcher, unless a program or test put something else here before it started
// threads.
struct ThreadDispatcher {
  static std::shared_ptr<IThreadDispatcher> defaultDispatcher;
};

}  // namespace foundation
