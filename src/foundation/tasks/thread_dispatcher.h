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

// The program's dispatcher. By default it is a LazyDispatcher, which keeps callbacks until the engine's
// dispatcher exists. Set another one only before any thread starts.
struct ThreadDispatcher {
  static std::shared_ptr<IThreadDispatcher> defaultDispatcher;
};

}  // namespace foundation
