#include "ui/screens/mainhub/main_hub.h"

#include "analytics/rudara_analytics.h"
#include "assets/factories/background_download_queue.h"
#include "assets/factories/remote_character_loader.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/delay.h"
#include "engine/core/log.h"
#include "foundation/client/game_monitor.h"
#include "foundation/client/haptic_service.h"
#include "liveops/api/liveops_tools.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/player/lifetime_events.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/metagame_player_client.h"
#include "metagame/player/metagame_view_navigation_cache.h"
#include "metagame/player/player_tutorial_cache.h"
#include "ui/screens/common/character_loader.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/events/events.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/mainhub/account_conflicts.h"
#include "ui/screens/mainhub/hub_links.h"
#include "ui/screens/mainhub/hub_navigation.h"
#include "ui/screens/mainhub/hub_tabs.h"
#include "ui/screens/mainhub/hub_upkeep.h"
#include "ui/screens/mainhub/i_hub_matches.h"
#include "ui/screens/mainhub/main_menu.h"
#include "ui/screens/mainhub/popups/popup_sequence.h"
#include "ui/screens/mainhub/scene/hub_scene.h"
#include "ui/screens/ranking/league_hub.h"
#include "ui/screens/rewards/bag_open_screen.h"
#include "ui/screens/shop/shop.h"
#include "ui/sound/metagame_audio_collection.h"
#include "ui/support/connection_ui_handler.h"

namespace ui {

MainHubViewController::MainHubViewController(const Services& services,
                                             std::shared_ptr<presentation::MatchArt> art)
    : TabBarViewController(MainHubView::Create()), _context(core::Make<HubContext>()) {
  const auto caches = services->Caches;
  _context->Services = services;
  _context->Hub = this;
  _context->Art = std::move(art);
  _context->Token = _cancel.Token();
  _context->Wallet = CreateWalletViewController(services);
  _context->LifetimeEvents = std::make_shared<metagame::MetagameLifetimeEvents>(
      [player = caches->PlayerCache] { return player->PublicId(); });
  _context->Characters = core::Make<assets::RemoteCharacterLoader>(
      services->AssetBundleLibrary, *services->ItemAssets, *services->Configs->ItemsConfig);
  _context->Popups = core::Make<MainHubPresentRequestPool>(_context);

  TView().SetUpdateFrequency(
      services->Configuration->RemoteConfiguration().UpdateFrequencyConfiguration.MainHubView);
  TView().Updated.Add<&MainHubViewController::OnUpdate>(this);
  TView().TabIndexChanged.Add<&MainHubViewController::OnTabSelected>(this);
  ViewControllerDismissed.Add<&MainHubViewController::OnDismissed>(this);
  _context->Characters->AllRemoteCharactersReady.Add<&MainHubViewController::OnAllRemoteCharactersReady>(
      this);
  for (const core::EnumMember& tab : core::Members<MainHubTab>()) AddTab(MainHubTab(tab.value));
}

MainHubViewController::~MainHubViewController() = default;

std::shared_ptr<MainHubViewController> CreateMainHubViewController(
    const Services& services, std::shared_ptr<presentation::MatchArt> art) {
  return core::Make<MainHubViewController>(services, std::move(art));
}

HubRef MainHubViewController::Context() const { return _context; }

void MainHubViewController::AddTab(MainHubTab tab) {
  const HubTabRow& row = RowOf(tab);
  auto& button = TView().TabBar().AddTab(row.Icon, std::string(row.NameKey));
  button.GetObject().name = core::Name(tab);
  button.Own(button.Clicked.Add([self = core::Ref<MainHubViewController>(this), tab] {
    if (!self) return;
    foundation::HapticService::PlayUiClick();
    self->Show(tab);
  }));
  const Tab page = CreateHubTab(tab, _context);
  if (tab == MainHubTab::MainMenu) _context->Home = dynamic_cast<MainMenuViewController*>(page.get());
  AddViewController(page);
}

static void ReportLoaded(const Services& services) {
  using support::ConnectionUIHandler;
  CreatePlayerClient(services).TrackLoading(/*loadingStarted=*/false,
                                            ConnectionUIHandler::WasConnectionInterrupted());
  services->Analytics->LoadingFinished(/*isOnboarding=*/false,
                                       ConnectionUIHandler::GetAndResetRetryBackoff());
}

void MainHubViewController::Present() {
  const Services& services = _context->Services;
  services->Caches->NavigationCache->RegisterVisitedView(TView().GetObject().name);
  MakeWayForLinks(*_context);
  SetupWallet();
  _context->Scene = core::Make<HubScene>(_context);
  _upkeep = core::Make<HubUpkeep>(_context);
  _context->Characters->StartBackgroundDownload();
  if (services->BackgroundDownloads) services->BackgroundDownloads->StartDownloadingBundles();
  ShowInitial(int32_t(MainHubTab::MainMenu));
  services->AutomatedNavigation->SetNavigations(CreateHubNavigations(_context));
  _context->Popups->PresentWarnings();
  _links = core::Make<HubLinks>(_context);
  _accounts = core::Make<AccountConflicts>(_context);
  GoToNextPlace();
  services->Matches->OnHome();
  ReportLoaded(services);
}

void MainHubViewController::GoToNextPlace() {
  const Services& services = _context->Services;
  const auto place = std::exchange(services->HubRequests->NextPlace, std::nullopt);
  if (!place || IsShown(place->Tab)) return;
  Show(place->Tab, [hub = HubRef(_context), event = place->Event] {
    if (const auto events = std::dynamic_pointer_cast<EventsViewController>(hub->Hub->ShownViewController()))
      events->PresentEventByType(event);
  });
}

void MainHubViewController::SetupWallet() {
  const auto wallet = std::dynamic_pointer_cast<WalletViewController>(_context->Wallet);
  AttachViewController(wallet, RelativeViewPlacement::Above);
  const auto openShop = [self = core::Ref<MainHubViewController>(this)](ShopViewController::Section section) {
    return [=] {
      if (!self) return;
      self->_context->Services->Analytics->EnteredStore("Wallet");
      ShowShop(*self, section);
    };
  };
  wallet->SetupCallbacks(openShop(ShopViewController::Section::Coins),
                         openShop(ShopViewController::Section::Gems),
                         [self = core::Ref<MainHubViewController>(this)] {
                           if (!self) return;
                           self->DismissPresentedViewController(/*forceDestroy=*/true);
                           self->PresentViewController(
                               CreateLeagueHubViewController(self->_context->Services, LeagueTab::Global));
                         });
  wallet->SetTrophyCountVisibility(false);
  wallet->AddOnView(TView());
}

void MainHubViewController::OnUpdate() {
  if (_upkeep) _upkeep->Update();
}

void MainHubViewController::Dismiss() {
  _cancel.Cancel();
  _cancel = core::CancelSource();
  _context->Token = _cancel.Token();
  _pendingTab.reset();
  _holdsViewControllers = false;
  OnDismiss();
  _context->Scene = nullptr;
  _upkeep = nullptr;
  _links = nullptr;
  _accounts = nullptr;
  TabBarViewController::Dismiss();
}

void MainHubViewController::Destroy() {
  _cancel.Cancel();
  for (const Pointer& waiting : std::exchange(_enqueuedViewControllers, {})) waiting->Destroy();
  TabBarViewController::Destroy();
}

// Tabs

void MainHubViewController::Show(MainHubTab tab, std::function<void()> onShown) {
  if (!_context->Scene) return;  // the session is ending, and a popup that leads here closes with it
  if (RowOf(tab).WaitsForCharacters && !AreRemoteCharactersReady()) {
    if (!_pendingTab) {
      _pendingTab = {tab, std::move(onShown)};
      ShowPendingTabAfterRemoteCharacters().Forget();
    } else if (!_pendingTab->OnShown) {
      _pendingTab = {tab, std::move(onShown)};
    }
    return;
  }
  ShowTab(tab);
  if (onShown) onShown();
}

core::Task<> MainHubViewController::ShowPendingTabAfterRemoteCharacters() {
  const core::CancelToken token = _context->Token;
  const core::Task<bool> ready = EnsureRemoteCharactersReadyAsync();
  co_await ready.Ended();
  if (token.IsCancelled()) co_return;
  const std::optional<PendingTab> pending = std::exchange(_pendingTab, std::nullopt);
  if (!pending) co_return;
  if (AreRemoteCharactersReady()) co_return Show(pending->Tab, pending->OnShown);
  if (IsShown(MainHubTab::MainMenu))  // the home screen stays open, so its popups continue
    _context->Home->Greet();
}

void MainHubViewController::ShowTab(MainHubTab tab) {
  _context->Scene->SetupTourScene(false);
  const auto& sounds = _context->Services->MetagameAudio;
  if (ShownIndex() < 1 || IsShown(tab)) {
    EnterTab(tab);
    return sounds->PlayButtonDefault();
  }
  ShownViewController()->TransitionExit([self = core::Ref<MainHubViewController>(this), tab] {
    if (self) self->EnterTab(tab);
  });
  sounds->PlayCameraTransition();
}

void MainHubViewController::EnterTab(MainHubTab tab) {
  PlayTabMusic(*_context, tab);
  if (!IsShown(tab)) ReportTab(*_context, tab);
  _context->Scene->Camera().Show(RowOf(tab).Camera);
  TabBarViewController::Show(int32_t(tab));
}

// Operators' popups don't belong over the other tabs.
void MainHubViewController::OnTabSelected(int32_t index) {
  if (index != int32_t(MainHubTab::MainMenu)) _context->Services->LiveopsTools->BlockPopups();
  TabIndexChanged(MainHubTab(index));
}

void MainHubViewController::OnApplicationBackKeyPressed() {
  if (_context->Services->Matches->IsAway()) return;  // the match handles the back key itself
  if (const auto goBack = _backKeyOverride; goBack && !Presenting()) return goBack();
  TabBarViewController::OnApplicationBackKeyPressed();
}

// Screens over the hub

void MainHubViewController::PresentViewController(Pointer viewController) {
  if (!Presenting() && !_holdsViewControllers) {
    _context->Services->LiveopsTools->BlockPopups();
    return ViewController::PresentViewController(std::move(viewController));
  }
  viewController->SetActiveStateTo(false);
  _enqueuedViewControllers.push_back(std::move(viewController));
}

core::Task<bool> PresentGround(HubRef hub, ViewController::Pointer ground) {
  const core::CancelToken left = hub->Token;
  hub->Hub->PresentViewController(ground);
  while (!ground->Presented()) {
    co_await core::Delay(0);
    if (!left.IsCancelled() && ground->HasView()) continue;
    ground->Destroy();
    co_return false;
  }
  co_return true;
}

void MainHubViewController::HoldViewControllers(bool held) {
  _holdsViewControllers = held;
  PresentEnqueuedViewController();
}

void MainHubViewController::PresentEnqueuedViewController() {
  while (!_holdsViewControllers && !_enqueuedViewControllers.empty() && !Presenting()) {
    const Pointer next = _enqueuedViewControllers.front();
    _enqueuedViewControllers.pop_front();
    if (next->HasView()) PresentViewController(next);  // it may have been destroyed while it waited
  }
}

bool MainHubViewController::DequeueViewController(const Pointer& viewController) {
  if (PresentedViewController() == viewController) {
    DismissViewController(*viewController, true);
    return true;
  }
  return std::erase(_enqueuedViewControllers, viewController) > 0;
}

// What shows

void MainHubViewController::ToggleVisibility(bool visible, bool animate) {
  if (!_context->Scene) return;  // the session is ending, and what lay over the hub closes with it
  _context->Wallet->SetVisible(visible);
  SetActiveStateTo(visible);
  _context->Scene->Camera().SetCameraActive(visible);
  _upkeep->SetActive(visible);
  if (!visible) return;
  _context->Scene->SetupTourScene(true);
  if (IsShown(MainHubTab::MainMenu)) MainMenuViewController::SetRegainFocus();
  TriggerTabPresent(animate);
  if (animate) _context->Wallet->PlayEnterAnimation();
}

void MainHubViewController::DisplayScreens(bool visible) {
  if (!_context->Scene) return;  // the session is ending
  ShownViewController()->Controller().SetActiveStateTo(visible);
  TView().CoverTabBar(!visible);
  _context->Wallet->SetVisible(visible);
}

core::Task<> MainHubViewController::ShowBagOpening(
    BagData bag, std::function<core::Task<metagame::MetagameBagPrize>()> collect, core::Vector2 origin) {
  const Services services = _context->Services;
  const auto wallet = _context->Wallet;
  const auto monitor = services->FpsMonitor;
  const char* const screen = IsShown(MainHubTab::Shop) ? "Shop" : "Home";
  monitor->Complete();
  monitor->Start(services->Caches->TutorialCache->HasFinishedOnboarding() ? "OpenBag" : "OpenBagTutorial");
  DisplayScreens(false);
  const core::Task<std::optional<metagame::MetagameBagPrize>> opening =
      OpenBag(services, this, std::move(bag), collect);
  co_await opening.Ended();
  DisplayScreens(true);
  monitor->Complete();
  monitor->Start(screen);
  if (!opening.HasSucceeded() || !opening.Get()) co_return;
  wallet->ShowGains(opening.Get()->SoftCurrency(), opening.Get()->HardCurrency, origin);
}

// Characters

bool MainHubViewController::AreRemoteCharactersReady() const {
  return _context->Characters->AreAllRemoteCharactersReady();
}
core::Task<bool> MainHubViewController::EnsureRemoteCharactersReadyAsync() {
  return LoadCharacterBundles(this, _context->Services, _context->Characters->MissingBundles(),
                              WhileDownloading::Hide);
}
core::Task<bool> MainHubViewController::EnsureRemoteCharactersReadyAsync(
    std::span<const std::string> characterIds) {
  return LoadCharacterBundles(this, _context->Services,
                              _context->Characters->BundleNamesForCharacters(characterIds),
                              WhileDownloading::Hide);
}
void MainHubViewController::OnAllRemoteCharactersReady() {
  _context->Home->Popups().TryPresentDeferredTriggers();
}

}  // namespace ui
