#pragma once

namespace platform {

enum class ServiceStatus : uint8_t {
  Waiting,       // nothing started, or the last start failed
  Initializing,  // a start is under way
  Ready,
};

// Holds calls back until the service they need is ready, and then runs them in the order in which they came.
// Thread-safe.
class ObservabilityToolHelper {
 public:
  ServiceStatus Status() const;

  void RunWhenInitialized(std::function<void()> action);

  bool BeginStart();  // false when a start is under way or done
  void FailStart();   // waiting calls go on waiting
  void ExecuteDelayedActions();
  void FinishStart();  // first runs the calls that came meanwhile

 private:
  bool RunOne(bool finish);

  mutable std::mutex _mutex;
  std::deque<std::function<void()>> _savedActions;
  ServiceStatus _status = ServiceStatus::Waiting;
};

}  // namespace platform
