#include "ui/screens/social/social_hub.h"

#include "analytics/rudara_analytics.h"
#include "assets/bundles/asset_bundle_library.h"
#include "configuration/runtime_configuration.h"
#include "engine/ui/layout.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/clubs/metagame_club_client.h"
#include "metagame/clubs/metagame_club_slam_cache.h"
#include "metagame/model/clubs/metagame_clubs_config.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/session_clients.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/tour_lock.h"
#include "ui/screens/mainhub/hub_stage.h"
#include "ui/screens/mainhub/hub_tabs.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/scene/hub_scene.h"
#include "ui/screens/mainhub/scene/main_hub_camera.h"
#include "ui/screens/social/social_tabs.h"
#include "ui/theme/widgets.h"

namespace ui {

SocialHubView& SocialHubView::Create() {
  RectTransform& whole = RectTransform::Create("SocialHubView", nullptr);
  whole.Fill();
  auto& view = whole.GetObject().Add<SocialHubView>();
  RectTransform& room = CreateStageRoom(whole);
  view._ground = &whole.Children()[0];
  view._tabBar = &RectTransform::Create("Tabs", &room);
  view._tabBar->SetAnchors({0, 1}, {1, 1});
  view._tabBar->SetOffsets({theme::Margin, -theme::LeastTouch}, {-theme::Margin, 0});
  view._tabBar->GetObject().Add<Row>(StackStyle{.spacing = theme::Gap});
  view._page = &RectTransform::Create("Page", &room);
  view.CleanupTabs();
  return view;
}

TabBarItemView& SocialHubView::AddTab(const LocalizedString& name) {
  TabBarItemView& tab = TabBarItemView::Create(*_tabBar, name, int32_t(_tabs.size()), TabClicked);
  _tabs.emplace_back(&tab);
  const bool hasChoice = _tabs.size() > 1;
  _tabBar->GetObject().SetActive(hasChoice);
  _page->Fill(0, 0, 0, hasChoice ? theme::LeastTouch + theme::Gap : 0);
  return tab;
}

void SocialHubView::SetSelected(int32_t index, bool isSelected) {
  TabBarItemView& tab = *_tabs.at(size_t(index));
  tab.SetSelected(isSelected);
  tab.SetInteractable(!isSelected);
}

void SocialHubView::CleanupTabs() {
  for (const core::Ref<TabBarItemView>& tab : std::exchange(_tabs, {})) tab->GetObject().Destroy();
  _tabBar->GetObject().SetActive(false);
  _page->Fill();
}

void SocialHubView::ShowBackdrop(RectTransform* backdrop) {
  _ground->GetObject().SetActive(!backdrop);
  if (!backdrop) return;
  backdrop->SetParent(&GetTransform(), false);
  backdrop->SetAsFirst();
  backdrop->GetObject().SetActive(true);
}

SocialHubViewController::SocialHubViewController(const HubRef& hub)
    : Base(SocialHubView::Create()),
      _hub(hub),
      _chat(hub->Services->Clients ? hub->Services->Clients->Chat : nullptr) {
  TView().TabClicked.Add<&SocialHubViewController::OnTab>(this);
  _slamChanged = hub->Services->Caches->ClubSlamCache->AddCacheObserverCallback(
      [this](const auto&) { UpdateSlamMessage(); });
  hub->Hub->TView().Updated.Add<&SocialHubViewController::UpdateSlamMessage>(this);  // courts open with time
  if (!_chat) return;
  _chat->AddObserver(this);
  OnUnreadMessagesUpdate(_chat->GetUnreadMessagesCount());
}

SocialHubViewController::~SocialHubViewController() {
  if (_chat) _chat->RemoveObserver(this);
}

void SocialHubViewController::OnUnreadMessagesUpdate(int32_t count) {
  MainHubTabBarItemView* const button = FindTabItem(_hub, MainHubTab::Social);
  if (!button) return;
  if (count > 0 && AreClubsAvailable())
    button->ActivateBadge(std::to_string(count), BadgeColor::Green);
  else
    button->DeactivateBadge();
}

void SocialHubViewController::UpdateSlamMessage() {
  MainHubTabBarItemView* const button = FindTabItem(_hub, MainHubTab::Social);
  if (!button) return;
  const metagame::MetagameCacheCollection& caches = *_hub->Services->Caches;
  const metagame::MetagameClubSlamCache& slam = *caches.ClubSlamCache;
  const bool hasClub = caches.ClubCache->IsInAClub() && AreClubsAvailable();
  const std::string_view message = !hasClub                                 ? ""
                                   : slam.ShouldShowNewClubSlamCycleBadge() ? "club_slam_new_cycle_warning"
                                   : slam.ShouldShowDailyClubSlamHubBadge() ? "club_slam_name"
                                                                            : "";
  if (std::exchange(_slamMessage, message) == message) return;
  if (message.empty())
    button->DeactivateMessage();
  else
    button->ActivateMessage(Localizer::Localize(message));
}

SocialState SocialHubViewController::GetCurrentSocialState() const {
  using enum SocialState;
  const Services& services = _hub->Services;
  const metagame::MetagameClubCache& clubs = *services->Caches->ClubCache;
  if (services->Configuration->FeatureToggle.IsSocialOnlyFriends) return OnlyFriends;
  if (!services->Configs->ClubsConfig->Enabled) return ClubsDisabled;
  if (!AreClubsOpen(services)) return ClubsLocked;
  if (!clubs.IsInAClub()) return NotInAClub;
  if (!clubs.IsClubSlamVisible()) return InAClub_NoClubSlam;
  return services->AssetBundleLibrary->WillNeedLoad("clubslamassetbundle").NeedsLoad
             ? InAClub_ClubSlam_NoBundle
             : InAClub_ClubSlam_BundleDownloaded;
}

bool SocialHubViewController::AreClubsAvailable() const { return AreClubsOpen(_hub->Services); }

void SocialHubViewController::Present() {
  const Services& services = _hub->Services;
  _loadedClub.clear();
  LoadClub();
  UpdateTabs();
  _clubChanged = services->Caches->ClubCache->AddCacheObserverCallback(
      [this](const auto&) {
        LoadClub();
        UpdateTabs();
      },
      /*addOnly=*/true);
  _hub->Scene->Camera().SetCameraActive(false);
  services->Analytics->StartMarker("SocialHubView");
}

// After a login, or when a leader accepts the player, only the club's summary is known. This is enough for
// the tabs for a while, but the members and applications are missing. Each new hub also asks once for a club
// that is known, because others may have applied during a match. A club that the player has just founded
// isn't loaded, as that would remove the notice for its founder.
void SocialHubViewController::LoadClub() {
  const metagame::MetagameClubCache& clubs = *_hub->Services->Caches->ClubCache;
  const std::string id = clubs.ClubId();
  if (std::exchange(_loadedClub, id) == id || id.empty()) return;
  if (clubs.Club() && (_isClubFresh || clubs.Club()->IsNew)) return;
  _isClubFresh = true;
  _hub->Services->Clients->Club->GetClub(id).Forget();
}

// Not done in Dismiss, which also runs when the tabs change.
void SocialHubViewController::DismissImplementation(bool shouldDismissAttached) {
  _hub->Services->Analytics->StopMarker("SocialHubView");
  _clubChanged = {};
  Base::DismissImplementation(shouldDismissAttached);
  _currentState = SocialState::Undefined;
  if (_hub->Scene) _hub->Scene->Camera().SetCameraActive(true);
}

void SocialHubViewController::UpdateTabs() {
  if (const SocialState state = GetCurrentSocialState(); state != _currentState) UpdateSocialState(state);
}

void SocialHubViewController::UpdateSocialState(SocialState state) {
  const bool keepsPlace = _currentState != SocialState::Undefined;  // the player is already looking at a tab
  const int32_t place = ShownIndex();
  DismissPresentedViewController(/*forceDestroy=*/true);  // belongs to one of the former tabs
  CleanupViewControllers();
  TView().CleanupTabs();
  _currentState = state;
  AddTabs(state);
  const auto initial = std::ranges::find(_rows, InitialTab(state, *_hub), &SocialTabRow::Tab);
  const auto first = initial == _rows.end() ? 0 : int32_t(initial - _rows.begin());
  const int32_t shown = keepsPlace && size_t(place) < _rows.size() ? place : first;
  PlayMusic(shown);
  ShowInitial(shown);
  UpdateSlamMessage();

  if (_rows.size() == 1) return;
  // These popups aren't needed any more: the tabs show the player what they would announce.
  metagame::MetagameClubCache& clubs = *_hub->Services->Caches->ClubCache;
  if (AreClubsAvailable() && !clubs.HasSeenClubOutPopup()) clubs.SetHasSeenClubOutPopup(true);
  if (clubs.IsInAClub()) clubs.SetHasSeenApplicationApprovedPopup(true);
}

void SocialHubViewController::AddTabs(SocialState state) {
  _rows = TabsOf(state);
  for (const SocialTabRow& row : _rows) {
    const auto tab = row.Create(_hub);
    tab->RootViewController = _hub->Hub.Get();
    TabBarItemView& item = TView().AddTab(tab->GetName());
    AddViewController(tab);
    tab->SetupTabItemView(item);
  }
}

void SocialHubViewController::OnTab(int32_t index) {
  const metagame::ClubSummary* const club = _hub->Services->Caches->ClubCache->ClubSummary();
  _hub->Services->Analytics->SocialTabSelected(_rows.at(size_t(index)).Event, club ? club->Id : "NotInAClub");
  Show(index);
}

void SocialHubViewController::Show(int32_t index) {
  if (index != ShownIndex()) PlayMusic(index);
  Base::Show(index);
  UpdateSlamMessage();
}

void SocialHubViewController::GoTo(SocialTab tab) {
  const auto found = std::ranges::find(_rows, tab, &SocialTabRow::Tab);
  if (found != _rows.end()) Show(int32_t(found - _rows.begin()));
}

void SocialHubViewController::PlayMusic(int32_t index) {
  const auto& tab = dynamic_cast<const ISocialHubTabBarItemViewController&>(*ViewControllerAtIndex(index));
  _hub->Services->MetagameAudio->SetMusicStateIfNeeded(tab.GetMusicForTab());
}

}  // namespace ui
