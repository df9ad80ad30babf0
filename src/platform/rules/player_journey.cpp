#include "platform/rules/player_journey.h"

#include "engine/core/delay.h"
#include "engine/core/dispatch_queue.h"
#include "engine/core/format.h"
#include "engine/core/guard.h"
#include "engine/core/text.h"
#include "platform/popups/live_ops_log.h"

namespace platform {

PlayerJourney::PlayerJourney(JourneyProfile profile)
    : _profile(std::move(profile)), _analytics(_profile), _api(_profile) {
  if (const char* const problem = FindProblem()) {
    if (_profile.settings.Enable) LiveOpsLog::Error("There are no journeys: {reason}", {problem});
    _profile.analytics->SendEvent("player-journey:sdk-initialization-error", {{"error_message", problem}});
  } else {
    Initialize();
  }
}

const char* PlayerJourney::FindProblem() const {
  return !_profile.settings.Enable ? "player journey sdk disabled by config"
         : !_profile.popupTool     ? "popup tool is null"
         : !_profile.subscribe     ? "Metagame Client is null"
                                   : nullptr;
}

void PlayerJourney::Initialize() {
  if (_profile.polls && !_profile.settings.FeatureToogle.IsEnabled("automatic_polling_restart"))
    _analytics.SendEvent("player-journey:automatic-polling-restart-disabled-by-config");
  _executor.emplace(_profile, _api, _analytics);
  _listener.emplace(_profile.analytics, [self = core::Ref<PlayerJourney>(this)](
                                            const std::string& name, const AnalyticsParameters& parameters) {
    if (self) self->OnEvent(name, parameters);
  });
  EnableApiRequests();
  _pushes = _profile.subscribe("vezoduvivezazovod.playerjourney.clientpush",
                               [self = core::Ref<PlayerJourney>(this)](const PlayerJourneyState& state) {
                                 core::Guarded("a journey's news", [&] {
                                   if (self) self->SyncAndSignalReady(state);
                                 });
                               });
  _profile.analytics->SendEvent("player-journey:registering-routes");
  if (_profile.polls)
    core::DispatchQueue::Post([self = core::Ref<PlayerJourney>(this)] {
      if (self) self->Poll().Forget();
    });
  _analytics.SendEvent("player-journey:sdk-initialized");
}

PlayerJourney::~PlayerJourney() {
  if (!_executor) return;
  _listener.reset();
  _executor->Save();
  _pushes.Disconnect();
  _profile.analytics->SendEvent("player-journey:unregistering-routes");
  _analytics.SendEvent("player-journey:dispose-sdk");
}

core::Task<> PlayerJourney::Poll() {
  for (bool isFirst = true;;) {  // without polling, ends after the first refresh
    if (_isNetworkAvailable) Refresh(std::exchange(isFirst, false)).Forget();
    if (!isFirst && !_profile.settings.FeatureToogle.IsEnabled("use_polling")) co_return;
    co_await core::Delay(std::max(_profile.settings.PollingCooldown, 1));
  }
}

core::Task<Result<PlayerJourneyState>> PlayerJourney::Refresh(bool eligibility) {
  try {
    const PlayerJourneyState state = co_await _api.GetPlayerJourneys(eligibility);
    SyncAndSignalReady(state);
    co_return state;
  } catch (const ApiError& error) {
    LiveOpsLog::Warning("failed to sync state journeys: {reason}", {error.what()});
    _analytics.SendFailure("player-journey:sync-state-failed", error);
    OnSyncFailed();
    co_return Result<PlayerJourneyState>::Error(error);
  }
}

void PlayerJourney::SyncAndSignalReady(const PlayerJourneyState& state) {
  const core::Ref<PlayerJourney> self = this;  // a listener may destroy this object
  Sync(state);
  if (!self) return;
  if (const auto onReady = std::exchange(_profile.onReady, nullptr)) onReady();
}

void PlayerJourney::Sync(const PlayerJourneyState& state) {
  const core::Ref<PlayerJourney> self = this;
  if (state.events) _triggers = *state.events;
  Execute(state);
  if (self) OnSyncComplete(state);
  if (!self) return;

  const auto& flags = _profile.settings.FeatureToogle;
  if (!flags.IsEnabled("send_analytics")) return;
  AnalyticsParameters parameters;
  if (flags.IsEnabled("list_sync_parameters")) {
    std::vector<std::string> actions;
    for (const auto& action : state.actions)
      actions.push_back(core::FormatPositional(
          _profile.actionText, {action.actionID, action.payload, action.actionType, action.execute}));
    parameters["ListEvents"] = state.events ? core::Join(*state.events, ",") : "null";
    parameters["ListActions"] = core::Join(actions, ",");
  }
  _analytics.SendEvent("player-journey:sync-state-success", parameters);
}

// Shows popups, and raises OnActionTriggered for each action that is due.
void PlayerJourney::Execute(const PlayerJourneyState& state) {
  const core::Ref<PlayerJourney> self = this;
  _executor->MergePopups(state);
  for (const PlayerJourneyState::Action& action : state.actions)
    if (self && action.execute && IsDue(action)) OnActionTriggered(action);
}

bool PlayerJourney::IsDue(const PlayerJourneyState::Action& action) const {
  using Action = PlayerJourneyState::Action;
  const AnalyticsParameters type{{"action-type", action.actionType}};
  const char* problem = nullptr;
  if (action.actionType.empty())
    problem = "player-journey:action-type-null";
  else if (action.actionType != Action::Popup && action.actionType != Action::CrossPromoReward)
    problem = "player-journey:action-type-not-available";
  else if (action.payload.empty())
    problem = "player-journey:action-payload-null";
  if (problem) {
    LiveOpsLog::Warning("Nothing can be done about the journeys' action \"{action}\": {reason}",
                        {action.actionID, problem});
    _analytics.SendEvent(problem, action.actionType.empty() ? AnalyticsParameters() : type);
    return false;
  }
  if (action.actionType != Action::CrossPromoReward) return true;
  std::string popupId;
  try {
    const json::Value payload = json::Parse(action.payload, "payload");
    popupId = TextInPayload(payload, "popupId");
  } catch (const core::Error& error) {
    LiveOpsLog::Error("The journeys' action \"{action}\" can't be read: {reason}",
                      {action.actionID, error.what()});
  }
  if (!popupId.empty() && !action.actionID.empty())
    _analytics.SendEvent(
        "player-journey:action-executed",
        {{"action-id", action.actionID}, {"action-type", "cross-promo-executed"}, {"popup-id", popupId}});
  return true;
}

void PlayerJourney::EnableApiRequests() {
  if (!_executor) return;
  _isNetworkAvailable = true;
  _api.Resume();
  ProcessQueue().Forget();
  SendApiEvent("player-journey:api-calls-enabled");
}

void PlayerJourney::DisableApiRequests() {
  if (!_executor) return;
  _isNetworkAvailable = false;
  _api.Pause();
  if (_profile.settings.FeatureToogle.IsEnabled("automatic_polling_restart"))
    EnableApiRequestsLater().Forget();
  SendApiEvent("player-journey:api-calls-disabled");
}

core::Task<> PlayerJourney::EnableApiRequestsLater() {
  co_await core::Delay(_profile.settings.AutomaticStartPollingAfter);
  EnableApiRequests();
}

void PlayerJourney::SendApiEvent(const std::string& name) const {
  if (!_profile.polls) return;
  _analytics.SendEvent(
      name, {{"player_public_id", _profile.playerId}, {"game_id", std::to_string(_profile.settings.GameId)}});
}

void PlayerJourney::OnEvent(const std::string& name, const AnalyticsParameters& parameters) {
  if (std::ranges::find(_triggers, name) == _triggers.end()) return;
  // Events about an evaluation would cause the next one, for ever.
  if (_isEvaluating && name.starts_with("player-journey:")) return;
  _queue.push_back({name, parameters});
  ProcessQueue().Forget();
}

// Sends one event. The next one is sent after the answer, or when another event happens.
core::Task<> PlayerJourney::ProcessQueue() {
  if (!_isNetworkAvailable || _queue.empty()) co_return;
  const TriggerEvent event = std::move(_queue.front());
  _queue.pop_front();
  const core::Task<PlayerJourneyState> evaluation = _api.Evaluate(event);
  const core::Ref<PlayerJourney> self = this;
  const auto quietly = [this, self](auto&& report) {
    const bool before = std::exchange(_isEvaluating, true);
    core::Guarded("a journey's event", report);
    if (self) _isEvaluating = before;
  };
  const auto report = [&] { _analytics.SendEvent("player-journey:send-evaluate-request"); };
  if (!_profile.reportsAnswers) quietly(report);
  co_await evaluation.Ended();
  quietly([&] {
    try {
      const PlayerJourneyState& state = evaluation.Get();
      if (_profile.reportsAnswers) report();
      _analytics.SendEvent("player-journey:evaluate-request-success",
                           {{"has-actions-to-execute", state.actions.empty() ? "false" : "true"}});
      Sync(state);
    } catch (const ApiError& error) {
      LiveOpsLog::Warning("failed to evaluate trigger parameters: {reason}", {error.what()});
      _analytics.SendFailure("player-journey:evaluate-request-failed", error);
    }
  });
  if (self) ProcessQueue().Forget();
}

}  // namespace platform
