#include "ui/screens/mainhub/popups/popup_sequence.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/delay.h"
#include "engine/core/log.h"
#include "engine/core/task.h"
#include "liveops/api/liveops_tools.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/requests/external_request_handler.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "ui/screens/mainhub/i_hub_matches.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/main_menu.h"

namespace ui {

using enum MainHubTrigger;

static const configuration::MainHubPresenterConfiguration& Settings(const HubRef& hub) {
  return hub->Services->Configuration->RemoteConfiguration().MainHubPresenterConfiguration;
}

PopupSequence::PopupSequence(const HubRef& hub)
    : _hub(hub), _priorityTrigger(IPriorityTrigger::Create(Settings(hub))) {
  _hub->Popups->PresentationFinished.Add<&PopupSequence::OnPopupPresentationFinished>(this);
  _hub->Services->Caches->PlayerBoosterInventoryCache->WildcardCapReached
      .Add<&PopupSequence::PresentDeferredSoon>(this);
  _hub->Services->Caches->PlayerShopCache->PendingOrdersChanged.Add<&PopupSequence::PresentDeferredSoon>(
      this);
}

bool PopupSequence::Begin(LifecycleState state) {
  if (_isRunning) return true;
  if (IsLeavingHome()) return false;
  _state = state;
  _presentedPopupCount = 0;
  _isMandatoryOnly = false;
  const auto regular = _priorityTrigger->GetPriorityTriggers(state);
  const auto mandatory = _priorityTrigger->GetPriorityTriggersMandatoryOnly(state);
  _regularConsumingTriggers.assign(regular.begin(), regular.end());
  _mandatoryConsumingTriggers.assign(mandatory.begin(), mandatory.end());
  _isRunning = true;
  if (state == LifecycleState::RegainFocus)
    BeginSoon();
  else
    Continue();
  return true;
}

// Waits a moment, because the player may be on the way to another screen: a daily quest, for example, closes
// the season's screen, then opens the shop or the tower. In that case, the popups come later.
void PopupSequence::BeginSoon() {
  core::Delay(0).Then(this, [this, left = _hub->Token] {
    if (!_hub || left.IsCancelled()) return;
    const ViewController::Pointer& screen = _hub->Hub->PresentedViewController();
    if (_hub->Home->HasFocus && (!screen || screen->IsClosingOrClosed()))
      Continue();
    else
      End();
  });
}

// True if the player is about to leave the home screen for another tab, a match or a replay, or if a link may
// lead there.
bool PopupSequence::IsLeavingHome() const {
  const metagame::ExternalRequestHandler& links = *_hub->Services->ExternalRequestHandler;
  const std::optional<HubPlace>& next = _hub->Services->HubRequests->NextPlace;
  return _hub->Services->Matches->IsAway() || _hub->Hub->IsAnyTabPending() ||
         (next && next->Tab != MainHubTab::MainMenu) || FollowsLink || links.HasPendingLink() ||
         links.PartyMatchRequestHandler->HasPendingPartyMatch() ||
         links.ReplayRequestHandler->HasPendingReplay();
}

// True during a tutorial, and while a player is being greeted who returns after a long time.
bool PopupSequence::IsSuppressed() const {
  const metagame::MetagamePlayerCache& player = *_hub->Services->Caches->PlayerCache;
  return Suppressed || player.IsReengagementFirstSession() || player.IsReengagementWelcomeBackCharacter();
}

void PopupSequence::Continue() {
  if (IsLeavingHome() || IsSuppressed()) {
    _isPresenting = true;
    if (_hub->Services->Caches->PlayerCache->IsReengagementFirstSession() &&
        !std::exchange(_hub->Popups->Requested.MissedNewsMarked, true))
      _hub->Popups->MarkPopupsAsSeenForReengagement();
    if (!IsLeavingHome() && _hub->Services->Caches->PlayerCache->IsReengagementWelcomeBackCharacter())
      _hub->Popups->PresentAny({ReengagementWelcomeBackCharacterPopup});
    _isRunning = _isPresenting = false;
    return;
  }
  _isPresenting = true;
  const bool isPresented = _hub->Popups->PresentAny(
      _isMandatoryOnly ? _mandatoryConsumingTriggers : _regularConsumingTriggers,
      {PopupTriggerType(int32_t(_state) + int32_t(PopupTriggerType::ColdStart)), _isMandatoryOnly});
  _isPresenting = false;
  if (!isPresented) End();
}

void PopupSequence::OnPopupPresentationFinished(bool wasSeen) {
  if (!_hub || _hub->Token.IsCancelled()) return;  // the hub is closing, and the popup with it
  if (_isPresenting) return;
  if (wasSeen && ++_presentedPopupCount >= Settings(_hub).ShowPopupsAmount) _isMandatoryOnly = true;
  core::Delay(0).Then(this, [this] { GoOn(); });  // the popup may lead elsewhere as it closes
}

void PopupSequence::GoOn() {
  if (!_hub || _hub->Token.IsCancelled()) return;
  // The popup may have led to another screen, such as the celebration of a purchase.
  if (_isRunning && _hub->Hub->Presenting()) {
    core::Delay(0.5).Then(this, [this](const core::Task<>& pause) {
      if (!pause.IsCancelled()) GoOn();
    });
    return;
  }
  if (_isRunning && _hub->Home->HasFocus)
    Continue();
  else
    End();
}

void PopupSequence::End() {
  _isRunning = false;
  Finished();
  TryPresent(PendingOrders);
  TryPresentUnlessKept(ClubInvitation);
  // Checks the tab, not HasFocus, because the home screen has no focus yet while it begins to show.
  if (!_isRunning && _hub->Hub->IsShown(MainHubTab::MainMenu)) _hub->Services->LiveopsTools->UnblockPopups();
}

bool PopupSequence::CanPresentDeferredTriggers() const {
  return _hub->Home->HasFocus && !_isRunning && !_hub->Hub->Presenting() && !IsLeavingHome() &&
         !HasPendingGatedShowActions();
}

bool PopupSequence::TryPresent(MainHubTrigger trigger) {
  if (!CanPresentDeferredTriggers() || !_hub->Popups->ShouldShowPopupTrigger(trigger)) return false;
  _isRunning = _isPresenting = true;
  _isRunning = _hub->Popups->PresentAny({trigger});
  _isPresenting = false;
  return _isRunning;
}

void PopupSequence::TryPresentUnlessKept(MainHubTrigger trigger) {
  if (!IsSuppressed()) TryPresent(trigger);
}

// Waits a moment, because whatever has made a popup due may be about to show something itself.
void PopupSequence::PresentDeferredSoon() {
  core::Delay(0).Then(this, [this, home = _hub->Home->Token()] {
    if (!home.IsCancelled()) TryPresentDeferredTriggers();
  });
}

void PopupSequence::TryPresentDeferredTriggers() {
  TryPresent(PendingOrders);
  TryPresentUnlessKept(ClubInvitation);
  TryPresentUnlessKept(WildcardCapNudge);
  if (CanPresentDeferredTriggers()) _hub->Popups->PresentTriggersDeferredForRemoteCharacters();
}

void PopupSequence::ShowAfterRemoteCharacters(std::function<void()> showAction) {
  ShowAfterRemoteCharactersAsync(std::move(showAction)).Forget();
}

core::Task<> PopupSequence::ShowAfterRemoteCharactersAsync(std::function<void()> showAction) {
  const core::CancelToken token = _hub->Home->Token();
  ++_pendingGatedShowActions;
  core::Task<bool> ready = _hub->Hub->EnsureRemoteCharactersReadyAsync();
  co_await ready.Ended();
  try {
    if (!token.IsCancelled() && !ready.IsCancelled() && std::move(ready).Take()) showAction();
  } catch (const std::exception& error) {
    logging::Error(error, "The home screen couldn't show what it was asked for");
  }
  --_pendingGatedShowActions;
  if (!HasPendingGatedShowActions() && !token.IsCancelled()) TryPresentDeferredTriggers();
}

}  // namespace ui
