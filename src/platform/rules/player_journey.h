#pragma once

#include "platform/api/result.h"
#include "platform/rules/popup_action_executor.h"

namespace platform {

// Tells a service what players do on journeys that operators have planned, and shows the popups that the
// service names. Without a service it does nothing.
class PlayerJourney final : public core::Object {
 public:
  explicit PlayerJourney(JourneyProfile profile);
  ~PlayerJourney() override;

  core::Event<const PlayerJourneyState&> OnSyncComplete;  // a new state has arrived
  core::Event<> OnSyncFailed;                             // the service can't be reached, or refuses
  // An action is due. Raised again each time that the service names the action.
  core::Event<const PlayerJourneyState::Action&> OnActionTriggered;

  bool IsInitialized() const { return _executor.has_value(); }  // false if the profile is off or incomplete
  const PlayerJourneyApi& Api() const { return _api; }
  const PlayerJourneyAnalytics& Analytics() const { return _analytics; }

  // Asks the service for the player's progress. If `eligibility` is true, the answer includes new journeys.
  core::Task<Result<PlayerJourneyState>> Refresh(bool eligibility = false);

  bool IsNetworkAvailable() const { return _isNetworkAvailable; }
  void EnableApiRequests();
  // Lasts until EnableApiRequests, or only for a while if operators have set "automatic_polling_restart".
  void DisableApiRequests();

 private:
  const char* FindProblem() const;
  void Initialize();
  core::Task<> Poll();
  core::Task<> EnableApiRequestsLater();
  void SyncAndSignalReady(const PlayerJourneyState& state);
  void Sync(const PlayerJourneyState& state);
  void Execute(const PlayerJourneyState& state);
  bool IsDue(const PlayerJourneyState::Action& action) const;

  void OnEvent(const std::string& name, const AnalyticsParameters& parameters);
  core::Task<> ProcessQueue();
  void SendApiEvent(const std::string& name) const;

  JourneyProfile _profile;
  const PlayerJourneyAnalytics _analytics;
  PlayerJourneyApi _api;
  bool _isNetworkAvailable = false;

  std::vector<std::string> _triggers;
  std::deque<TriggerEvent> _queue;
  bool _isEvaluating = false;

  // Set by Initialize.
  std::optional<PopupActionExecutor> _executor;
  core::Connection _pushes;
  std::optional<TriggerListener> _listener;
};

}  // namespace platform
