#pragma once

#include "platform/api/result.h"
#include "platform/rules/popup_action_executor.h"

namespace platform {

// Tells a service what players do on the journeys that operators have planned, and shows the popups that wait for them
// there. Without a service it does nothing.
class PlayerJourney final : public core::Object {
 public:
  explicit PlayerJourney(JourneyProfile profile);
  ~PlayerJourney() override;

  core::Event<const PlayerJourneyState&> OnSyncComplete;  // there is news
  core::Event<> OnSyncFailed;                             // the service can't be had, or refuses
  core::Event<const PlayerJourneyState::Action&>
      OnActionTriggered;  // one is due, as often as the service says so

  bool IsInitialized() const { return _executor.has_value(); }  // false: it lacked something
  const PlayerJourneyApi& Api() const { return _api; }
  const PlayerJourneyAnalytics& Analytics() const { return _analytics; }

  // Asks how far he is now. `eligibility`: also on new journeys.
  core::Task<Result<PlayerJourneyState>> Refresh(bool eligibility = false);

  bool IsNetworkAvailable() const { return _isNetworkAvailable; }
  void EnableApiRequests();
  void DisableApiRequests();  // until they are enabled again, or for a while

 private:
  const char* FindProblem() const;
  void Initialize();
  core::Task<> Poll();
  core::Task<> EnableApiRequestsLater();
  void TakeFirst(const PlayerJourneyState& state);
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

  // Not before it is initialized.
  std::optional<PopupActionExecutor> _executor;
  core::Connection _pushes;
  std::optional<TriggerListener> _listener;
};

}  // namespace platform
