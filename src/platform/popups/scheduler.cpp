#include "platform/popups/scheduler.h"

#include "engine/core/delay.h"
#include "engine/core/time.h"
#include "platform/popups/tool_log.h"

namespace platform {

Scheduler::Scheduler(const IPopupTool& tool, std::shared_ptr<const PopupContext> context)
    : _tool(tool), _context(std::move(context)) {
  const auto listen = [this](auto& event, auto handler) {
    _fromView.push_back(event.Add([this, handler](const auto&... args) {
      if (PopupController* popup = Controller()) (popup->*handler)(args...);
    }));
  };
  listen(View().OnMessageReceived, &PopupController::OnMessageWasReceived);
  listen(View().OnExternalCloseCalled, &PopupController::OnExternalCloseCalled);
  listen(View().OnPageLoaded, &PopupController::OnPageLoaded);
  listen(View().OnPageFailedToLoad, &PopupController::OnPageFailedToLoad);
}

Scheduler::~Scheduler() { View().Dispose(); }

void Scheduler::AddKnownPopups(const std::vector<std::string>& popupIds) {
  _knownPopups.insert(popupIds.begin(), popupIds.end());
}

void Scheduler::Send(std::string_view event, const std::string& popupId,
                     IAnalytics::Parameters parameters) const {
  parameters["popup_id"] = popupId;
  _context->profile.events->SendEvent(event, std::move(parameters));
}

void Scheduler::Refuse(const std::string& popupId, const std::string& error) const {
  if (!_tool.OnPopupShowError.HasHandlers()) return;
  _tool.OnPopupShowError(popupId, error);
  Send("show-popups-failed-callback-invoked", popupId, {{"reason", error}});
}

void Scheduler::Fail(const std::string& popupId, const std::string& reason, const std::string& error) const {
  ToolLog::Error("The popup \"{popup}\" can't show: {reason}", {popupId, reason});
  Send("show-popups-failed", popupId,
       {{"reason", reason}, {"reload_triggered", "false"}, {"added_to_waiting_queue", "false"}});
  Refuse(popupId, error);
}

void Scheduler::ShowPopup(const std::string& popupId, const std::string& impression) {
  const auto popup = _context->profile.resources->GetPopupDataById(popupId);
  if (popup && _context->offers && !_context->offers->IsSupplyAvailable(*popup)) return;
  if (popupId.empty()) return Fail(popupId, "null-popupid", "null-popupid");
  if (!popup && !_knownPopups.contains(popupId))
    return Fail(popupId, "unknown-popup-id", _context->profile.unknownPopup);
  if (!popup) _context->profile.resources->UpdatePopupsToDownload({popupId});  // it may have failed before
  if (!_isNetworkEnabled) {
    Send("show-popups-failed", popupId,
         {{"reason", "network-not-available"},
          {"reload_triggered", "false"},
          {"added_to_waiting_queue", "true"},
          {"impression", impression}});
    return EnqueueRequestToShowPopup(popupId, impression);
  }
  if (!VerifyPermissionToShowPopups(popupId)) return TellDisabled(popupId, impression);
  const bool isCurrent = _current && _current->popupId == popupId;
  if (isCurrent ? !_current->controller : _offersReady.contains(popupId))
    return Fail(popupId, "same-popup-requested", "same-popup-requested");
  if (isCurrent)
    return Send("show-popups-failed", popupId,
                {{"reason", "popup-already-visible"}, {"impression", impression}});
  if (!_current && _waiting.empty()) return LoadPopup(popupId);
  EnqueueRequestToShowPopup(popupId, impression);
  DequeueNextPopup();
}

bool Scheduler::VerifyPermissionToShowPopups(const std::string& popupId) {
  if (_context->MayShowPopups()) return true;
  // The current one goes, too, unless somebody is buying there.
  if (const PopupController* shown = Controller(); shown && !shown->IsBuying()) {
    const Current dropped = *std::exchange(_current, std::nullopt);
    View().Dispose();
    _offersReady.erase(dropped.popupId);
    if (!shown->WasShown() && dropped.popupId != popupId) EnqueueRequestToShowPopup(dropped.popupId);
  }
  EnqueueRequestToShowPopup(popupId);
  return false;
}

void Scheduler::TellDisabled(const std::string& popupId, const std::string& impression) const {
  Send(
      "show-popups-disabled", popupId,
      {{"reason", "disabled-popup-by-game"}, {"added_to_waiting_queue", "true"}, {"impression", impression}});
  Refuse(popupId, "disabled-popup-by-game");
}

void Scheduler::EnqueueRequestToShowPopup(const std::string& popupId, const std::string& impression) {
  constexpr size_t kMostWaiting = 100;
  const char* error = nullptr;
  if (std::ranges::find(_waiting, popupId, &Waiting::popupId) != _waiting.end())
    error = "popup-already-visible-and-duplicated-id-in-queue";
  else if (_waiting.size() == kMostWaiting)
    error = "popup-already-visible-and-max-queue";
  if (!error) {
    _waiting.push_back({popupId, core::Time::UnscaledNow()});
    return Send("show-popups-enqueued", popupId, {{"impression", impression}});
  }
  Send("show-popups-failed", popupId,
       {{"reason", error},
        {"reload_triggered", "false"},
        {"added_to_waiting_queue", "false"},
        {"impression", impression}});
  Refuse(popupId, error);
}

void Scheduler::ForceShowPopup(const std::string& popupId) {
  if (popupId.empty()) return Fail(popupId, "null-popupid", "null-popupid");
  const auto& resources = *_context->profile.resources;
  if (!resources.GetPopupDataById(popupId)) _context->profile.resources->UpdatePopupsToDownload({popupId});
  std::erase_if(_waiting, [&](const Waiting& waiting) { return waiting.popupId == popupId; });
  const auto place = std::ranges::find(_waiting, false, &Waiting::isForced);
  _waiting.insert(place, {popupId, core::Time::UnscaledNow(), true});
  DequeueNextPopup();
}

void Scheduler::DequeueNextPopup() {
  if (_current || !_isNetworkEnabled || !_context->MayShowPopups()) return;
  const auto next = std::ranges::find_if(_waiting, [this](const Waiting& waiting) {
    return _context->profile.resources->GetPopupDataById(waiting.popupId) != nullptr;
  });
  if (next == _waiting.end()) return;
  const std::string popupId = next->popupId;
  char seconds[32];
  std::snprintf(seconds, sizeof seconds, "%.5f", core::Time::UnscaledNow() - next->since);
  _waiting.erase(next);
  Send("show-popups-dequeued", popupId, {{"queue_time", seconds}});
  _current = {popupId, nullptr};
  core::Delay(0.5).Then(this, [this, popupId] {
    _current.reset();
    LoadPopup(popupId);
  });
}

void Scheduler::SetNetworkEnabled(bool enabled) {
  _isNetworkEnabled = enabled;
  DequeueNextPopup();
}

void Scheduler::LoadPopup(const std::string& popupId) {
  const auto fail = [&](const char* reason, const char* isWaiting, const char* event = "load-popup-failed") {
    Send(event, popupId, {{"reason", reason}, {"added_to_waiting_queue", isWaiting}});
  };
  if (!_isNetworkEnabled) {
    fail("network-not-available", "true");
    return EnqueueRequestToShowPopup(popupId);
  }
  if (!VerifyPermissionToShowPopups(popupId))
    return fail("disabled-popup-by-game", "true", _context->profile.refusedLoad);
  const auto popup = _context->profile.resources->GetPopupDataById(popupId);
  if (!popup) {  // as soon as it is here
    Send("show-popups-failed", popupId,
         {{"reason", "popup-not-initialized"},
          {"reload_triggered", "false"},
          {"added_to_waiting_queue", "true"}});
    return EnqueueRequestToShowPopup(popupId);
  }
  if (popup->IsOffer() && !_context->offers) {
    ToolLog::Error("The popup {popup} sells something, but there is no seller", {popupId});
    fail(_context->profile.noSeller, "false");
    return DequeueNextPopup();
  }
  if (popup->IsOffer()) {
    const auto ready = _offersReady.find(popupId);
    if (ready == _offersReady.end()) {
      _offersReady[popupId] = false;
      PrepareOffers(popup).Forget();
    }
    if (ready == _offersReady.end() || !ready->second)
      return DequeueNextPopup();  // others needn't wait for it
  }
  _current = {popupId, core::Make<PopupController>(_context, popup)};
  PopupController& controller = *_current->controller;
  controller.OnLoad.Add<&Scheduler::OnLoad>(this);
  controller.OnHide.Add<&Scheduler::OnHide>(this);
  controller.OnError.Add<&Scheduler::OnError>(this);
  controller.OnExecuteAction.Add<&Scheduler::OnExecuteAction>(this);
  _tool.OnPopupLoadStarted(popupId);
  controller.Load();
}

core::Task<> Scheduler::PrepareOffers(std::shared_ptr<PopupData> popup) {
  std::string error;
  try {
    error = co_await _context->offers->PrepareOffers(popup);
  } catch (const std::exception& failure) {
    error = failure.what();
  }
  if (!error.empty()) {
    _offersReady.erase(popup->Id);
    Fail(popup->Id, error, error);
    co_return;
  }
  _offersReady[popup->Id] = true;
  EnqueueRequestToShowPopup(popup->Id);
  DequeueNextPopup();
}

void Scheduler::OnLoad() {
  const Current loaded = *_current;
  const PopupData& popup = loaded.controller->Data();
  Send("load-popup-success", loaded.popupId);
  if (_context->offers && !_context->offers->IsSupplyAvailable(popup)) return OnPopupWasClosed(true);
  if (!VerifyPermissionToShowPopups(loaded.popupId)) return TellDisabled(loaded.popupId, "");
  _tool.OnPopupReadyToShow(loaded.popupId);
  if (!loaded.controller->Show()) return OnError("page-failed-to-load");  // there is nothing on it
  _tool.OnShowSuccess({loaded.popupId, popup.IsOffer() ? popup.Offers : std::vector<OfferData>()});
  Send("show-popups-success", loaded.popupId, {{"impression", ""}});
}

void Scheduler::OnHide() {
  const Current hidden = *_current;
  OnPopupWasClosed(!_context->profile.nextAtRetry);
  if (hidden.controller->SellsMore())
    core::Delay(1.1).Then(this, [this, popupId = hidden.popupId] { ShowPopup(popupId, {}); });
}

void Scheduler::OnError(const std::string& error) {
  const std::string popupId = _current->popupId;
  OnPopupWasClosed(true);
  Fail(popupId, error, error);
}

void Scheduler::OnExecuteAction(const PopupAction& action) {
  core::Delay(0.1).Then(this, [this, popupId = _current->popupId, action] {
    if (_context->config.callToAction) _context->config.callToAction(action);
    _tool.OnPopupClicked(popupId);
  });
}

void Scheduler::OnPopupWasClosed(bool goesOn) {
  _offersReady.erase(_current->popupId);
  _current.reset();
  if (_waiting.empty()) View().Dispose();
  if (goesOn) DequeueNextPopup();
}

void Scheduler::TryHidePopup() {
  if (PopupController* shown = Controller()) shown->Hide();
}

}  // namespace platform
