#include "platform/rules/popup_action_executor.h"

#include "engine/core/delay.h"
#include "engine/core/dispatch_queue.h"
#include "engine/core/text.h"
#include "foundation/json/binary_records.h"
#include "foundation/time/trusted_clock.h"
#include "platform/popups/live_ops_log.h"

namespace platform {
struct ConfirmActionFile {
  std::vector<JourneyPopupAction> ConfirmQueue;
};
struct ActionExecutedList {
  std::map<std::string, ActionExecutedDetails> ActionsExecuted;
};
}  // namespace platform
FIELDS(platform::JourneyPopupAction, {"<PopupId>k__BackingField", &R::PopupId},
       {"<RetryCount>k__BackingField", &R::RetryCount}, {"<Id>k__BackingField", &R::Id},
       {"<Execute>k__BackingField", &R::Execute})
FIELDS(platform::ConfirmActionFile, {"ConfirmQueue", &R::ConfirmQueue})
FIELDS(platform::ActionExecutedDetails, {"<DateExecution>k__BackingField", &R::DateExecution},
       {"<Confirmed>k__BackingField", &R::Confirmed})
FIELDS(platform::ActionExecutedList, {"<ActionsExecuted>k__BackingField", &R::ActionsExecuted})

namespace platform {

namespace {

using foundation::BinaryClass;

constexpr std::string_view kJourneyLibrary =
    "Mav.PlayerJourney, Version=0.0.0.0, Culture=neutral, PublicKeyToken=null";
#define JOURNEY_CLASS(name) "Mav.PlayerJourney.ActionExecutor.Popup." name, kJourneyLibrary
constexpr BinaryClass kJourneyAction{JOURNEY_CLASS("PopupAction")};
constexpr BinaryClass::Member kDetailsMembers[] = {{"<DateExecution>k__BackingField", BinaryClass::Date}};
constexpr BinaryClass kJourneyDetails{JOURNEY_CLASS("ActionExecutedDetails"), kDetailsMembers};
constexpr BinaryClass::Member kQueueMembers[] = {{"ConfirmQueue", BinaryClass::List, &kJourneyAction}};
constexpr BinaryClass::Member kExecutedMembers[] = {
    {"<ActionsExecuted>k__BackingField", BinaryClass::Map, &kJourneyDetails}};

foundation::FileManager<ConfirmActionFile> ConfirmFile(const std::filesystem::path& folder) {
  return {folder / "pj_ConfirmActionFile.bin", {JOURNEY_CLASS("ConfirmActionFile"), kQueueMembers}};
}
foundation::FileManager<ActionExecutedList> ExecutedFile(const std::filesystem::path& folder) {
  return {folder / "pj_ActionExecutedList.bin", {JOURNEY_CLASS("ActionExecutedList"), kExecutedMembers}};
}
#undef JOURNEY_CLASS

template <class List>
std::string TextOf(const List& actions) {
  std::vector<std::string> texts;
  for (const JourneyPopupAction& action : actions)
    texts.push_back("Id:" + action.Id + " PopupId:" + action.PopupId +
                    ", Execute:" + (action.Execute ? "True" : "False") +
                    ", RetryCount:" + std::to_string(action.RetryCount));
  return core::Join(texts, "; ");
}

}  // namespace

PopupActionExecutor::PopupActionExecutor(const JourneyProfile& profile, const PlayerJourneyApi& api,
                                         const PlayerJourneyAnalytics& analytics)
    : _profile(profile), _api(api), _analytics(analytics) {
  Load();
  _profile.popupTool->OnShowSuccess.Add<&PopupActionExecutor::OnPopupShown>(this);
  _profile.popupTool->OnPopupShowError.Add<&PopupActionExecutor::OnPopupShowError>(this);
}

void PopupActionExecutor::Load() {
  if (const auto executed = ExecutedFile(_profile.folder).LoadFile())
    for (const auto& [id, details] : executed->ActionsExecuted) {
      const core::DateTime date = details.DateExecution.ToUtc();
      if (foundation::AppDateTime::UtcNow() - date < std::chrono::days(_profile.settings.DaysCacheActions))
        _actionsExecuted[id] = {date, details.Confirmed};
    }
  _analytics.SendEvent("player-journey:popup-actions-executed-list-loaded");

  if (const auto waiting = ConfirmFile(_profile.folder).LoadFile())
    _confirmQueue.assign(waiting->ConfirmQueue.begin(), waiting->ConfirmQueue.end());
  core::DispatchQueue::Post([self = core::Ref<PopupActionExecutor>(this)] {
    if (self) self->ConfirmPopupAction().Forget();
  });
  AnalyticsParameters parameters;
  if (_profile.settings.FeatureToogle.IsEnabled("send_popup_cache_confirm_info"))
    parameters["cache-queue"] = TextOf(_confirmQueue);
  _analytics.SendEvent("player-journey:popup-load-cache-confirm", parameters);
}

// Called after each change, as the program may be killed at any time.
void PopupActionExecutor::Save() const {
  const auto save = [](const auto& file, const auto& record, bool isEmpty) {
    try {
      isEmpty ? file.DeleteFile() : file.SaveFile(record);
    } catch (const std::exception& error) {
      LiveOpsLog::Error("What journeys have shown can't be saved: {reason}", {error.what()});
    }
  };
  save(ConfirmFile(_profile.folder), ConfirmActionFile{{_confirmQueue.begin(), _confirmQueue.end()}},
       _confirmQueue.empty());
  save(ExecutedFile(_profile.folder), ActionExecutedList{_actionsExecuted}, _actionsExecuted.empty());
}

void PopupActionExecutor::MergePopups(const PlayerJourneyState& state) {
  if (state.actions.empty()) return;
  std::vector<PopupAction> popups;
  bool areDownloaded = true;
  for (const auto& action : state.actions) {
    if (action.actionType != PlayerJourneyState::Action::Popup) continue;
    const auto popup = Convert(action);
    if (!popup) continue;
    areDownloaded =
        areDownloaded && _profile.popupTool && _profile.popupTool->IsPopupDownloaded(popup->PopupId);
    popups.push_back(*popup);
  }
  // Keeps popups that still wait to show, even if the service no longer names them: they must be confirmed,
  // too.
  std::erase_if(_popups, [&](const PopupAction& popup) {
    return !popup.Execute || _actionsExecuted.contains(popup.Id) ||
           std::ranges::find(popups, popup) != popups.end();
  });
  _popups.insert(_popups.begin(), popups.begin(), popups.end());
  if (!areDownloaded) UpdatePopupList();
  for (const PopupAction& popup : popups)
    if (popup.Execute) Execute(popup);
}

std::optional<JourneyPopupAction> PopupActionExecutor::Convert(
    const PlayerJourneyState::Action& action) const {
  const bool isReported = action.execute || _profile.reportsPreparations;
  try {
    if (action.actionID.empty()) throw core::Format("the action id is null");
    if (action.payload.empty()) throw core::Format("json is null or empty");
    const PopupAction popup{.PopupId = TextInPayload(json::Parse(action.payload, "payload"), "id"),
                            .Id = action.actionID,
                            .Execute = action.execute};
    if (isReported) _analytics.SendEvent("player-journey:popup-convert-action-success");
    return popup;
  } catch (const core::Error& error) {
    LiveOpsLog::Error("The journeys' action \"{action}\" can't be read: {reason}",
                      {action.actionID, error.what()});
    if (isReported)
      _analytics.SendEvent("player-journey:action-conversion-error",
                           {{"action-executor", "popup-action-executor"}, {"error", error.what()}});
    return std::nullopt;
  }
}

void PopupActionExecutor::UpdatePopupList() const {
  std::vector<std::string> popupIds;
  for (const PopupAction& popup : _popups) popupIds.push_back(popup.PopupId);
  if (_profile.popupTool) _profile.popupTool->UpdatePopupList(popupIds);
  AnalyticsParameters parameters;
  if (_profile.settings.FeatureToogle.IsEnabled("send_update_popup_list_info"))
    parameters["list-update"] = TextOf(_popups);
  _analytics.SendEvent("player-journey:popup-update-popup-list", parameters);
}

void PopupActionExecutor::Execute(const PopupAction& action) {
  if (action.PopupId.empty()) {
    LiveOpsLog::Error("The journeys' action \"{action}\" has no popup", {action.Id});
    return _analytics.SendEvent("player-journey:popup-id-null-or-empty");
  }
  if (std::ranges::find(_confirmQueue, action) != _confirmQueue.end())
    return _analytics.SendEvent("player-journey:popup-on-confirm-queue");
  if (_actionsExecuted.contains(action.Id)) {
    _analytics.SendEvent("player-journey:popup-action-already-executed");
    if (_profile.confirmsAgain)
      _actionsExecuted[action.Id].Confirmed = false;
    else if (IsConfirmed(action.Id))
      return Report("player-journey:popup-action-already-confirmed", action);
    EnqueueConfirmAction(action);
    return ConfirmPopupAction().Forget();
  }
  if (_showGivenUp.contains(action.Id)) return;
  if (std::ranges::find(_queue, action) == _queue.end()) {
    _queue.push_back(action);
    Report("player-journey:popup-enqueue-action-to-show", action);
  }
  ShowPopup();
}

void PopupActionExecutor::ShowPopup() {
  // Skips popups that the tool has shown meanwhile, after it had kept them waiting.
  while (!_queue.empty() && _actionsExecuted.contains(_queue.front().Id)) _queue.pop_front();
  if (_queue.empty()) return _analytics.SendEvent("player-journey:popup-queue-empty");
  const PopupAction next = std::move(_queue.front());
  _queue.pop_front();
  _showRequestsAwaitingAnswer.insert(next.Id);
  core::DispatchQueue::Post([tool = _profile.popupTool, popupId = next.PopupId] {
    if (tool) tool->ShowPopup(popupId);
  });
  Report("player-journey:popup-id-send-to-popup-tool", next);
}

core::Task<> PopupActionExecutor::ShowPopupLater() {
  co_await core::Delay(_profile.settings.PopupRetryTimeout);
  ShowPopup();
}

// Returns the action that wants this popup shown, no matter who has asked the tool for it. Null if there is
// none.
JourneyPopupAction* PopupActionExecutor::FindShown(const std::string& popupId) {
  const auto found = std::ranges::find_if(
      _popups, [&](const PopupAction& popup) { return popup.Execute && popup.PopupId == popupId; });
  if (found != _popups.end()) return &*found;
  _analytics.SendEvent("player-journey:popup-dont-exist-on-popup-list", {{"popup-id", popupId}});
  return nullptr;
}

void PopupActionExecutor::OnPopupShown(const ShowSuccessArgs& shown) {
  const PopupAction* const found = FindShown(shown.PopupId);
  if (!found) return;
  const PopupAction action = *found;
  _showRequestsAwaitingAnswer.erase(action.Id);
  if (_profile.confirmsAgain && _actionsExecuted.contains(action.Id)) return ShowPopupLater().Forget();
  _analytics.SendEvent("player-journey:action-executed", {{"action-id", action.Id}});
  _actionsExecuted.try_emplace(action.Id, foundation::AppDateTime::UtcNow());
  EnqueueConfirmAction(action);
  Save();
  ConfirmPopupAction().Forget();
  ShowPopupLater().Forget();
}

void PopupActionExecutor::OnPopupShowError(const std::string& popupId, const std::string& error) {
  PopupAction* const action = FindShown(popupId);
  if (!action) return;
  _analytics.SendEvent("player-journey:action-execution-failed",
                       {{"action-id", action->Id}, {"popup-id", popupId}, {"reason", error}});
  if (!_showRequestsAwaitingAnswer.erase(action->Id)) return;  // this request was answered before

  int32_t& retries = _showRetries[action->Id];
  if (_profile.settings.RetryCount < 0 || error == "invalid-popupid" || error == "resources-not-available") {
    _analytics.SendEvent("player-journey:popup-cant-retry", {{"popup-id", popupId}, {"error", error}});
  } else if (retries >= _profile.settings.RetryCount) {
    LiveOpsLog::Warning("The journeys' popup \"{popup}\" isn't tried again before the next start: {reason}",
                        {popupId, error});
    _showGivenUp.insert(action->Id);
    _analytics.SendEvent("player-journey:popup-retry-limit-reached",
                         {{"action-id", action->Id}, {"popup-id", popupId}, {"error", error}});
  } else {
    action->RetryCount = ++retries;
    _queue.push_back(*action);
  }
  ShowPopupLater().Forget();
}

void PopupActionExecutor::EnqueueConfirmAction(const PopupAction& action) {
  if (std::ranges::find(_confirmQueue, action) != _confirmQueue.end())
    return Report("player-journey:popup-confirm-action-already-queued", action);
  if (_confirmInFlight.contains(action.Id))
    return Report("player-journey:popup-confirm-action-in-flight", action);
  _confirmQueue.push_back(action);
  Report("player-journey:popup-enqueue-action-to-confirm", action);
}

bool PopupActionExecutor::IsConfirmed(const std::string& actionId) const {
  const auto executed = _actionsExecuted.find(actionId);
  return executed != _actionsExecuted.end() && executed->second.Confirmed;
}

core::Task<> PopupActionExecutor::ConfirmPopupAction() {
  std::optional<PopupAction> next;
  while (!next && !_confirmQueue.empty()) {
    next = std::move(_confirmQueue.front());
    _confirmQueue.pop_front();
    const bool isInFlight = _confirmInFlight.contains(next->Id);
    if (!isInFlight && !IsConfirmed(next->Id)) break;
    Report(isInFlight ? "player-journey:popup-confirm-action-in-flight"
                      : "player-journey:popup-action-already-confirmed",
           *next);
    next.reset();
  }
  if (!next) co_return;

  const PopupAction action = *next;
  _confirmInFlight.insert(action.Id);
  std::optional<ApiError> refusal;
  try {
    const core::Task<> confirming = _api.ConfirmAction(action.Id);
    const auto report = [&] {
      _analytics.SendEvent("player-journey:send-action-confirmed-request", {{"action-id", action.Id}});
    };
    if (!_profile.reportsAnswers) report();
    co_await confirming;
    if (_profile.reportsAnswers) report();
  } catch (const ApiError& error) {
    refusal.emplace(error);
  } catch (const core::Cancelled&) {  // not confirmed: the service will name the action again
    _confirmInFlight.erase(action.Id);
    throw;
  }
  _confirmInFlight.erase(action.Id);
  if (!refusal) {
    _actionsExecuted.try_emplace(action.Id, foundation::AppDateTime::UtcNow()).first->second.Confirmed = true;
    _analytics.SendEvent("player-journey:action-confirmed-request-success", {{"action-id", action.Id}});
  } else {
    _analytics.SendEvent("player-journey:action-confirmed-request-failed", {{"action-id", action.Id}});
    if (refusal->StatusCode >= 500)
      _confirmQueue.push_back(action);
    else  // the service may name the action again
      LiveOpsLog::Warning("error to confirm action actionId: {0} popupId: {1} StatusCode:{2} Description:{3}",
                          {action.Id, action.PopupId, refusal->StatusCode, refusal->what()});
  }
  Save();
  if (refusal && refusal->StatusCode < 500) co_return;
  co_await core::Delay(_profile.settings.PopupRetryTimeout);
  ConfirmPopupAction().Forget();
}

void PopupActionExecutor::Report(const std::string& event, const PopupAction& action) const {
  _analytics.SendEvent(event, {{"action-id", action.Id}, {"popup-id", action.PopupId}});
}

}  // namespace platform
