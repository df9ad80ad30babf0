#pragma once

#include "engine/core/enumeration.h"
#include "liveops/liveops_analytics.h"

namespace liveops {

ENUM(ActionType, int32_t, Popup, Wheel, Game)

// What operators want to happen in the game.
struct LiveopsAction {
  std::string Payload;
  ActionType Type = ActionType::Popup;
  std::string LiveopsTraceId, ContentId;

  bool IsSameAs(const LiveopsAction& other) const {  // apart from the trace id
    return Payload == other.Payload && Type == other.Type && ContentId == other.ContentId;
  }
};

// Tells whether actions of a type may run now. Source names the part of the game that decides.
struct QueueExecutionCallback {
  std::string Source;
  std::function<bool(ActionType)> Callback;
};

// Queues actions whose type has an executor, each only once. So far, nothing runs them.
class QueueModule final : public ILiveopsModule {
 public:
  QueueModule(const LiveopsOptions& options, QueueExecutionCallback mayExecuteAction) : _analytics(options) {
    AddQueueExecutionCallback(std::move(mayExecuteAction));
  }
  ~QueueModule() override { _analytics.SendEvent("liveops_sdk:disposing_action_executors"); }

  std::string ModuleName() const override { return "Queue"; }
  core::Task<bool> Initialize(const LiveopsOptions&, core::CancelToken) override {
    return core::Task<bool>::Completed(true);
  }
  bool AddQueueExecutionCallback(QueueExecutionCallback callback);  // false if it is incomplete
  void AddExecutor(ActionType type);
  void Enqueue(LiveopsAction action);
  const std::vector<LiveopsAction>& Waiting() const { return _actions; }

 private:
  const AnalyticsWrapper _analytics;
  std::vector<QueueExecutionCallback> _mayExecuteAction;
  std::set<ActionType> _executors;
  std::vector<LiveopsAction> _actions;
};

}  // namespace liveops
