#include "platform/modules/observability_tool_helper.h"

#include "platform/modules/logger.h"

namespace platform {

ServiceStatus ObservabilityToolHelper::Status() const {
  std::lock_guard lock(_mutex);
  return _status;
}

void ObservabilityToolHelper::RunWhenInitialized(std::function<void()> action) {
  {
    std::lock_guard lock(_mutex);
    if (_status != ServiceStatus::Ready) {
      _savedActions.push_back(std::move(action));
      return;
    }
  }
  action();
}

bool ObservabilityToolHelper::BeginStart() {
  std::lock_guard lock(_mutex);
  if (_status != ServiceStatus::Waiting) return false;
  _status = ServiceStatus::Initializing;
  return true;
}

void ObservabilityToolHelper::FailStart() {
  std::lock_guard lock(_mutex);
  _status = ServiceStatus::Waiting;
}

void ObservabilityToolHelper::ExecuteDelayedActions() {
  while (RunOne(false)) {
  }
}

void ObservabilityToolHelper::FinishStart() {
  while (RunOne(true)) {
  }
}

// Runs the oldest delayed action, or returns false if there is none. In that case, `finish` sets the status
// to Ready under the same lock, so that no later call overtakes an earlier one.
bool ObservabilityToolHelper::RunOne(bool finish) {
  std::function<void()> action;
  {
    std::lock_guard lock(_mutex);
    if (_savedActions.empty()) {
      if (finish) _status = ServiceStatus::Ready;
      return false;
    }
    action = std::move(_savedActions.front());
    _savedActions.pop_front();
  }
  try {
    action();
  } catch (const std::exception& error) {
    Logger::LogError(error, "[FirebaseWrapper] A delayed call failed");
  }
  return true;
}

}  // namespace platform
