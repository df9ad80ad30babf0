#include "platform/popups/scheduler.h"

#include "engine/core/delay.h"
#include "foundation/time/trusted_clock.h"
#include "platform/popups/live_ops_log.h"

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
  const core::Ref<const Scheduler> self = this;
  const bool isStillToCome = (_current && _current->PopupId() == popupId) ||
                             std::ranges::find(_waiting, popupId, &Waiting::popupId) != _waiting.end();
  if (!isStillToCome) OnGivenUp(popupId, error);
  if (!self || !_tool.OnPopupShowError.HasHandlers()) return;
  _tool.OnPopupShowError(popupId, error);
  Send("show-popups-failed-callback-invoked", popupId, {{"reason", error}});
}

void Scheduler::Fail(const std::string& popupId, const std::string& reason, const std::string& error) const {
  // Journeys ask again for a popup that is still loading. It shows all the same.
  const auto log = reason == "same-popup-requested" ? &LiveOpsLog::Warning : &LiveOpsLog::Error;
  log("The popup \"{popup}\" can't show: {reason}", {popupId, reason});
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
  if (!popup) _context->profile.resources->UpdatePopupsToDownload({popupId});  // a download may have failed
  if (!_isNetworkEnabled) {
    Send("show-popups-failed", popupId,
         {{"reason", "network-not-available"},
          {"reload_triggered", "false"},
          {"added_to_waiting_queue", "true"},
          {"impression", impression}});
    return EnqueueRequestToShowPopup({popupId}, impression);
  }
  if (!VerifyPermissionToShowPopups({popupId})) return TellDisabled(popupId, impression);
  const bool isCurrent = _current && _current->PopupId() == popupId;
  if (isCurrent ? !_current->controller : _prices.contains(popupId))
    return Fail(popupId, "same-popup-requested", "same-popup-requested");
  if (isCurrent)
    return Send("show-popups-failed", popupId,
                {{"reason", "popup-already-visible"}, {"impression", impression}});
  if (!_current && FindNext() == _waiting.end()) return LoadPopup({popupId});
  EnqueueRequestToShowPopup({popupId}, impression);
  DequeueNextPopup();
}

bool Scheduler::VerifyPermissionToShowPopups(Waiting request) {
  if (_context->MayShowPopups()) return true;
  // The current popup closes, too, unless the player is buying there.
  if (const PopupController* shown = Controller(); shown && !shown->IsBuying()) {
    const Current dropped = *std::exchange(_current, std::nullopt);
    View().Dispose();
    _prices.erase(dropped.PopupId());
    if (!shown->WasShown() && dropped.PopupId() != request.popupId)
      EnqueueRequestToShowPopup(dropped.request);
  }
  if (request.rank == Rank::Forced) request.rank = Rank::Tagged;  // if forced, it would load again at once
  EnqueueRequestToShowPopup(std::move(request));
  return false;
}

void Scheduler::TellDisabled(const std::string& popupId, const std::string& impression) const {
  Send(
      "show-popups-disabled", popupId,
      {{"reason", "disabled-popup-by-game"}, {"added_to_waiting_queue", "true"}, {"impression", impression}});
  Refuse(popupId, "disabled-popup-by-game");
}

void Scheduler::Insert(Waiting request, bool comesBack) {
  const auto turn = [](const Waiting& waiting) { return std::pair(waiting.rank, waiting.since); };
  const auto place = comesBack ? std::ranges::lower_bound(_waiting, turn(request), {}, turn)
                               : std::ranges::upper_bound(_waiting, turn(request), {}, turn);
  _waiting.insert(place, std::move(request));
}

void Scheduler::EnqueueRequestToShowPopup(Waiting request, const std::string& impression) {
  constexpr size_t kMaxWaiting = 100;
  const std::string popupId = request.popupId;
  const char* error = nullptr;
  if (std::ranges::find(_waiting, popupId, &Waiting::popupId) != _waiting.end())
    error = "popup-already-visible-and-duplicated-id-in-queue";
  else if (_waiting.size() >= kMaxWaiting)
    error = "popup-already-visible-and-max-queue";
  if (!error) {
    request.enqueued = core::Time::UnscaledNow();
    Insert(std::move(request));
    return Send("show-popups-enqueued", popupId, {{"impression", impression}});
  }
  Send("show-popups-failed", popupId,
       {{"reason", error},
        {"reload_triggered", "false"},
        {"added_to_waiting_queue", "false"},
        {"impression", impression}});
  Refuse(popupId, error);
}

void Scheduler::EnqueueWithRank(const std::string& popupId, Rank rank) {
  if (popupId.empty()) return Fail(popupId, "null-popupid", "null-popupid");
  const auto& resources = _context->profile.resources;
  if (!resources->GetPopupDataById(popupId)) resources->UpdatePopupsToDownload({popupId});
  if (_current && _current->PopupId() == popupId && !_current->WasShown()) {  // already about to show
    _current->request.rank = std::min(_current->request.rank, rank);
    return;
  }
  if (_current && rank == Rank::Forced)
    Send("load-popup-failed", popupId,
         {{"reason", "popup-already-visible"}, {"added_to_waiting_queue", "true"}});
  Waiting request{popupId, rank};
  if (const auto known = std::ranges::find(_waiting, popupId, &Waiting::popupId); known != _waiting.end()) {
    if (known->rank <= rank) return;
    request.enqueued = known->enqueued;
    _waiting.erase(known);
  }
  Insert(std::move(request));
  DequeueNextPopup();
}

// Gives up only popups that were requested by tag. Those requested by id keep waiting, as they may be
// downloaded later.
void Scheduler::OnResourceErrorDownload(const std::string& popupId, const std::string& error) {
  const auto isIt = [&](const Waiting& waiting) {
    return waiting.popupId == popupId && waiting.rank == Rank::Tagged;
  };
  if (!std::erase_if(_waiting, isIt)) return;
  _prices.erase(popupId);
  OnGivenUp(popupId, error);
}

Scheduler::Queue::iterator Scheduler::FindNext() {
  const bool isAllowed = _isNetworkEnabled && _context->MayShowPopups();
  return std::ranges::find_if(_waiting, [&](const Waiting& waiting) {
    const auto popup = _context->profile.resources->GetPopupDataById(waiting.popupId);
    const auto prices = _prices.find(waiting.popupId);
    const bool areAsked =
        prices != _prices.end() && prices->second.popup == popup && !prices->second.areThere;
    return (isAllowed || waiting.rank == Rank::Forced) && popup && !areAsked;
  });
}

void Scheduler::DequeueNextPopup() {
  if (_current) return;
  const auto next = FindNext();
  if (next == _waiting.end()) return;
  Waiting request = std::move(*next);
  _waiting.erase(next);
  if (const auto enqueued = std::exchange(request.enqueued, std::nullopt)) {
    char seconds[32];
    std::snprintf(seconds, sizeof seconds, "%.5f", core::Time::UnscaledNow() - *enqueued);
    Send("show-popups-dequeued", request.popupId, {{"queue_time", seconds}});
  }
  if (request.rank == Rank::Forced) return LoadPopup(std::move(request));
  _current = {std::move(request), nullptr};
  core::Delay(0.5).Then(this, [this] { LoadPopup(std::exchange(_current, std::nullopt)->request); });
}

void Scheduler::SetNetworkEnabled(bool enabled) {
  _isNetworkEnabled = enabled;
  DequeueNextPopup();
}

void Scheduler::LoadPopup(Waiting request) {
  const std::string popupId = request.popupId;
  const auto fail = [&](const char* reason, const char* isWaiting, const char* event = "load-popup-failed") {
    Send(event, popupId, {{"reason", reason}, {"added_to_waiting_queue", isWaiting}});
  };
  const bool isForced = request.rank == Rank::Forced;
  if (!_isNetworkEnabled && !isForced) {
    fail("network-not-available", "true");
    return EnqueueRequestToShowPopup(std::move(request));
  }
  if (!isForced && !VerifyPermissionToShowPopups(request))
    return fail("disabled-popup-by-game", "true", _context->profile.refusedLoad);
  const auto popup = _context->profile.resources->GetPopupDataById(popupId);
  if (!popup) {  // the request waits for the download
    Send("show-popups-failed", popupId,
         {{"reason", "popup-not-initialized"},
          {"reload_triggered", "false"},
          {"added_to_waiting_queue", "true"}});
    return EnqueueRequestToShowPopup(std::move(request));
  }
  if (!popup->IsOffer() &&
      !popup->IsActive(foundation::AppDateTime::UtcNow())) {  // offers have their own check
    DequeueNextPopup();
    return Refuse(popupId, "popup-not-active");
  }
  if (popup->IsOffer() && !_context->offers) {
    LiveOpsLog::Error("The popup {popup} sells something, but there is no seller", {popupId});
    fail(_context->profile.noSeller, "false");
    DequeueNextPopup();
    return OnGivenUp(popupId, _context->profile.noSeller);
  }
  if (popup->IsOffer()) {
    Prices& prices = _prices[popupId];
    const bool isNew = prices.popup != popup;
    if (isNew) prices = {popup};
    if (!prices.areThere) {  // the popup keeps its place, but others may overtake it
      Insert(std::move(request), true);
      if (isNew) PrepareOffers(popup).Forget();
      return DequeueNextPopup();
    }
  }
  _current = {std::move(request), core::Make<PopupController>(_context, popup)};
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
  if (_context->profile.resources->GetPopupDataById(popup->Id) != popup)
    co_return;  // a new download replaced this popup, and gets prices of its own
  if (!error.empty()) {
    _prices.erase(popup->Id);
    std::erase_if(_waiting, [&](const Waiting& waiting) { return waiting.popupId == popup->Id; });
    Fail(popup->Id, error, error);
    co_return;
  }
  _prices[popup->Id] = {popup, true};
  DequeueNextPopup();
}

// Returns true if a new download replaced the popup while its page loaded. That page may lack the prices, or
// be gone, so the popup goes back to the queue and waits for the new page.
bool Scheduler::RequeueIfOutdated() {
  const Current loaded = *_current;
  const auto& resources = _context->profile.resources;
  if (resources->GetPopupDataById(loaded.PopupId()).get() == &loaded.controller->Data()) return false;
  resources->UpdatePopupsToDownload({loaded.PopupId()});
  Insert(loaded.request, true);
  OnPopupWasClosed(true);
  return true;
}

void Scheduler::OnLoad() {
  if (RequeueIfOutdated()) return;
  const Current loaded = *_current;
  const std::string& popupId = loaded.PopupId();
  const PopupData& popup = loaded.controller->Data();
  Send("load-popup-success", popupId);
  if (_context->offers && !_context->offers->IsSupplyAvailable(popup)) {
    OnPopupWasClosed(true);
    return OnGivenUp(popupId, "offer-not-available");
  }
  if (!VerifyPermissionToShowPopups(loaded.request)) return TellDisabled(popupId, "");
  _tool.OnPopupReadyToShow(popupId);
  if (!loaded.controller->Show()) return OnError("page-failed-to-load");  // there is no page
  Send("show-popups-success", popupId, {{"impression", ""}});
  _tool.OnShowSuccess({popupId, popup.IsOffer() ? popup.Offers : std::vector<OfferData>()});
}

void Scheduler::OnHide() {
  const Current hidden = *_current;
  OnPopupWasClosed(!_context->profile.waitsForRetry);
  if (hidden.controller->SellsMore())
    core::Delay(1.1).Then(this, [this, popupId = hidden.PopupId()] { ShowPopup(popupId, {}); });
}

void Scheduler::OnError(const std::string& error) {
  if (RequeueIfOutdated()) return;
  const std::string popupId = _current->PopupId();
  OnPopupWasClosed(true);
  Fail(popupId, error, error);
}

void Scheduler::OnExecuteAction(const PopupAction& action) {
  core::Delay(0.1).Then(this, [this, popupId = _current->PopupId(), action] {
    if (_context->config.callToAction) _context->config.callToAction(action);
    _tool.OnPopupClicked(popupId);
  });
}

void Scheduler::OnPopupWasClosed(bool goesOn) {
  _prices.erase(_current->PopupId());
  _current.reset();
  if (FindNext() == _waiting.end()) View().Dispose();
  if (goesOn) DequeueNextPopup();
}

void Scheduler::TryHidePopup() {
  if (PopupController* shown = Controller()) shown->Hide();
}

}  // namespace platform
