#pragma once

#include "platform/rules/player_journey_api.h"

namespace platform {

struct ActionExecutedDetails {
  core::DateTime DateExecution;
  bool Confirmed = false;
};

// Shows the popups of journeys, each once, and confirms them to the service. What has been shown, and what
// isn't confirmed yet, is kept on the device.
class PopupActionExecutor final : public core::Object {
 public:
  PopupActionExecutor(const JourneyProfile& profile, const PlayerJourneyApi& api,
                      const PlayerJourneyAnalytics& analytics);

  void MergePopups(const PlayerJourneyState& state);
  void Save() const;

 private:
  using PopupAction = JourneyPopupAction;

  void Load();
  std::optional<PopupAction> Convert(const PlayerJourneyState::Action& action) const;
  void UpdatePopupList() const;
  void Execute(const PopupAction& action);

  void ShowPopup();  // the next one in `_queue`
  core::Task<> ShowPopupLater();
  void OnPopupShown(const ShowSuccessArgs& shown);
  void OnPopupShowError(const std::string& popupId, const std::string& error);
  PopupAction* FindShown(const std::string& popupId);

  void EnqueueConfirmAction(const PopupAction& action);
  core::Task<> ConfirmPopupAction();  // the next one in `_confirmQueue`
  bool IsConfirmed(const std::string& actionId) const;

  void Report(const std::string& event, const PopupAction& action) const;

  const JourneyProfile& _profile;
  const PlayerJourneyApi& _api;
  const PlayerJourneyAnalytics& _analytics;

  std::vector<PopupAction> _popups;  // from the latest state with actions, and earlier ones that still wait
  std::deque<PopupAction> _queue, _confirmQueue;
  std::map<std::string, ActionExecutedDetails> _actionsExecuted;  // by action id, like the members below
  std::map<std::string, int32_t> _showRetries;
  std::set<std::string> _showGivenUp, _showRequestsAwaitingAnswer, _confirmInFlight;
};

}  // namespace platform
