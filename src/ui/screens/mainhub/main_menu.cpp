#include "ui/screens/mainhub/main_menu.h"

#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/application.h"
#include "foundation/client/game_monitor.h"
#include "foundation/device/current_screen.h"
#include "foundation/time/clock.h"
#include "liveops/api/i_mailbox.h"
#include "liveops/api/liveops_tools.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/items/item_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/player_tutorial_cache.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/popup/generic_popup.h"
#include "ui/screens/mainhub/i_hub_matches.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/popups/popup_sequence.h"

namespace ui {

MainMenuViewController::MainMenuViewController(const HubRef& hub)
    : TabBarItemViewController(MainMenuView::Create()),
      _hub(hub),
      _parts(CreateHomeParts(hub, TView())),
      _popups(core::Make<PopupSequence>(hub)) {
  TView().Updated.Add<&MainMenuViewController::OnUpdate>(this);
  hub->Hub->ViewControllerDismissed.Add<&MainMenuViewController::OnMainHubModalDismissed>(this);
}

MainMenuViewController::~MainMenuViewController() = default;

void MainMenuViewController::Present() {
  const Services& services = _hub->Services;
  services->FpsMonitor->Start(services->Caches->TutorialCache->HasFinishedOnboarding() ? "Home"
                                                                                       : "HomeTutorial");
  services->Analytics->StartMarker("MainMenuView");
  services->LiveopsTools->BlockPopups();
  _token.Cancel();
  _token = core::CancelSource();
  ReportStrings();
  services->Mailbox->RequestMetadata();

  TView().HideUITillAfter1stMatch(!services->Caches->PlayerCache->OnboardingTutorialFinished());
  for (const auto& part : _parts) part->Present();
  if (std::exchange(_shouldAnimate, true)) {
    TView().PrepareForAnimation();
    TView().DoAnimation();
    _hub->Hub->TabItem(MainHubTab::MainMenu).Jump();
  }
  services->Caches->CurrentScreen->Set(kMainMenuViewControllerId);
  Greet();
}

// Players who only hide the game, and never end it, hear once a day what others hear at its start.
void MainMenuViewController::Greet() {
  constexpr int64_t day = 86400;  // seconds
  const int64_t today = _hub->Services->Clock->Now() / day;
  const bool isNewDay = _lifecycleState == LifecycleState::Restart && _lastColdStart != today;
  const LifecycleState state = isNewDay ? LifecycleState::ColdStart : _lifecycleState;
  if (!_popups->Begin(state)) return;
  if (state == LifecycleState::ColdStart) _lastColdStart = today;
  _lifecycleState = LifecycleState::TabTransition;
}

void MainMenuViewController::Dismiss() {
  _token.Cancel();
  for (const auto& part : _parts) {
    part->Dismiss();
    part->StopObserving();
  }
  _hub->Services->Caches->CurrentScreen->Clear();
  _hub->Services->Analytics->StopMarker("MainMenuView");
  _hub->Services->FpsMonitor->Complete();
}

// If a match or a prize wheel interrupts the popups of the program's start, the rest of them show when the
// player comes home.
void MainMenuViewController::Destroy() {
  _lifecycleState = _popups->GreetsAtStart() ? LifecycleState::ColdStart : LifecycleState::Restart;
  _token.Cancel();
  TabBarItemViewController::Destroy();
}

// Reports players who are running out of strings, so that they can be offered some.
void MainMenuViewController::ReportStrings() const {
  const metagame::PlayerInventoryCache& inventory = *_hub->Services->Caches->PlayerInventoryCache;
  const auto& remote = _hub->Services->Configuration->RemoteConfiguration();
  analytics::RudaraAnalytics& analytics = *_hub->Services->Analytics;
  const std::string rookie(metagame::ItemConfigCollection::ROOKIE_STRING_ID);
  if (!inventory.IsUnlimited(rookie)) {
    const metagame::PlayerItemInfo* owned = inventory.GetPlayerItemInfo(rookie);
    if ((owned ? owned->CopiesOwned : 0) < remote.NylonStringsThreshold)
      analytics.SendNylonStringsThreshold();
    if (inventory.StringsCount() < remote.TotalStringsThreshold) analytics.SendTotalStringsThreshold();
  }
  if (!inventory.HasStringsToPlay()) analytics.SendPlayerHasNoStrings();
}

void MainMenuViewController::OnUpdate() {
  for (const auto& part : _parts) part->Tick();
}

void MainMenuViewController::GotFocus() { _popups->TryPresentDeferredTriggers(); }
void MainMenuViewController::OnMainHubModalDismissed(ViewController&) {
  _popups->TryPresentDeferredTriggers();
}

bool MainMenuViewController::IsBusyPresenting() const {
  return _hub->Services->Matches->IsAway() ||
         (HasFocus && (_popups->IsRunning() || _popups->HasPendingGatedShowActions()));
}

void MainMenuViewController::Back() {
  using Make = GenericPopupFactory;
  const auto popup = core::Make<GenericPopupViewController>();
  popup->SetupTwoButtons({Localizer::Localize("quit_confirmation_title"),
                          Localizer::Localize("quit_game_message", {Localizer::Localize("game_name")})},
                         Make::CreateCancelButton(Localizer::Localize("popup_button_cancel")),
                         Make::CreateConfirmButton(Localizer::Localize("popup_button_yes"),
                                                   [analytics = _hub->Services->Analytics] {
                                                     analytics->SendBackButtonQuit();
                                                     core::Application::Quit();
                                                   }),
                         Make::CreateCloseButton());
  _hub->Hub->PresentViewController(popup);
}

}  // namespace ui
