/*
 * Takes in actions for the game and keeps them in order of arrival. An action needs an executor
 * for its type, so AddExecutor has to come before Enqueue. Each outcome is reported to analytics.
 */
#include "liveops/queue_module.h"

#include "engine/core/log.h"

namespace liveops {

bool QueueModule::AddQueueExecutionCallback(QueueExecutionCallback callback) {
  // Checks the source first, so if both parts are missing only the source is logged.
  const char* const missing = callback.Source.empty() ? "source" : callback.Callback ? nullptr : "callback";
  if (missing)
    logging::Error("[Liveops SDK] The queue execution {missing} cannot be null or empty", {missing});
  else
    _mayExecuteAction.push_back(std::move(callback));
  return !missing;
}

void QueueModule::AddExecutor(ActionType type) {
  const bool isNew = _executors.insert(type).second;
  _analytics.SendEvent(
      isNew ? "liveops_sdk:executor_added_with_success" : "liveops_sdk:already_has_action_executor",
      {{"action_type", std::string(core::Name(type))}});
}

void QueueModule::Enqueue(LiveopsAction action) {
  const auto report = [&](const char* event) {
    _analytics.SendEvent(event, {{"action_type", std::string(core::Name(action.Type))},
                                 {"liveops_trace_id", action.LiveopsTraceId},
                                 {"content_id", action.ContentId}});
  };
  if (!_executors.contains(action.Type)) return report("liveops_sdk:action_executor_null");
  // The trace id doesn't count, so the same content sent again under a new trace is still a
  // duplicate.
  const auto isSame = [&](const LiveopsAction& other) { return other.IsSameAs(action); };
  if (std::ranges::any_of(_actions, isSame)) return report("liveops_sdk:action_already_on_execution_queue");
  // Reports before the move, because the report reads the action's fields.
  report("liveops_sdk:action_enqued_with_success");
  _actions.push_back(std::move(action));
}

}  // namespace liveops
