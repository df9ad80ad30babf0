/*
 * Shows the player's progress on the trophy road and leads to the road and to the profile. Present
 * subscribes to the caches behind the progress, the badge and the picture, then loads the road's
 * asset bundle in the background. Setup redraws the progress after a cache change and again after
 * loading. _isLoading switches between loader and content, and it also decides how EnterTrophyRoad
 * answers a press.
 */
#include "ui/screens/mainhub/home/trophy_road_button.h"

#include "assets/factories/sprite_promise_image_wrapper.h"
#include "assets/factories/trophy_road_assets.h"
#include "configuration/runtime_configuration.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/progress/trophy_road_cache.h"
#include "metagame/shop/premium.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/common/player_row.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/main_menu.h"
#include "ui/screens/mainhub/popups/popup_sequence.h"
#include "ui/screens/mainhub/trophy_road_home.h"
#include "ui/screens/profile/profile_hub.h"
#include "ui/screens/trophyroad/road_progress_view.h"
#include "ui/theme/widgets.h"

namespace ui {

TrophyRoadButton::TrophyRoadButton(const HubRef& hub, MainMenuView& home)
    : HomePart(hub), _assets(core::Make<assets::TrophyRoadAssetsFactory>(hub->Services->AssetBundleLibrary)) {
  _road = &RoadProgressView::Create(home.Place(HomePlace::TrophyRoad));
  Image& ground = _road->Ground();
  ground.GetObject().Add<AnimatedButton>().Clicked.Add<&TrophyRoadButton::EnterTrophyRoad>(this);
  // The loader sits on the ground and not in Content, because ToggleLoading hides Content while
  // the loader is visible. The badge is part of Content and disappears with it.
  _circularLoaderView = &assets::CircularLoaderView::Create(ground.GetTransform(), 110);
  _newsBadge = &theme::CreateBadge(_road->Content(), "");
  _road->Picture().GetObject().Add<AnimatedButton>().Clicked.Add<&TrophyRoadButton::OpenProfile>(this);
}

void TrophyRoadButton::Present() {
  const Services& services = _hub->Services;
  const auto caches = services->Caches;
  const auto setup = [this](const auto&) { Setup(); };
  Observe(caches->TrophyRoadCache->AddCacheObserverCallback(setup));
  // The premium pass changes which markers count as achieved, so its cache triggers the same setup
  // as the road's.
  Observe(caches->PremiumCache->AddCacheObserverCallback(setup, /*addOnly=*/true));
  const auto showPicture = [this](const auto&) { SetupProfilePicture(); };
  Observe(caches->PlayerCache->AddCacheObserverCallback(showPicture));
  Observe(caches->PlayerInventoryCache->AddCacheObserverCallback(showPicture, /*addOnly=*/true));
  // The loader is shown if operators have enabled this kind of download and the bundle isn't there
  // yet. The bundle is loaded below in either case.
  ToggleLoading(services->Configuration->RemoteConfiguration().NonPopupDownloads.TrophyRoadDownload &&
                services->AssetBundleLibrary->WillNeedDownload(_assets->AssetBundleName()));
  LoadTrophyRoadBundle().Forget();
}

void TrophyRoadButton::SetupProfilePicture() { _road->SetupPicture(_hub->Services); }

bool TrophyRoadButton::IsFallback() const {
  return _hub->Services->Configuration->RemoteConfiguration().TrophyRoadConfiguration.FallbackEnabled;
}

void TrophyRoadButton::Setup() {
  _road->Setup(_hub->Services);
  // Has to follow the road's own setup, which would otherwise draw over the full bar.
  if (IsFallback()) _road->ShowFullBar();
  const metagame::TrophyRoadCache& road = *_hub->Services->Caches->TrophyRoadCache;
  const bool hasPass = _hub->Services->Caches->PremiumCache->IsActive();
  // Adds up both kinds of tour. With 2 regular markers and 1 exclusive marker achieved, the badge
  // says 3.
  const int32_t news =
      road.GetRegularToursMarkersAchieved(hasPass) + road.GetExclusiveGrandTourMarkersAchieved(hasPass);
  _newsBadge->GetObject().SetActive(news > 0 && !IsFallback());
  theme::CaptionOf(*_newsBadge).SetText(std::to_string(news));
}

core::Task<> TrophyRoadButton::LoadTrophyRoadBundle() {
  // The part can be gone by the time the bundle has loaded, so the coroutine tests this reference
  // before it touches a member.
  const core::Ref<TrophyRoadButton> self = this;
  const core::Task<bool> bundle = _assets->LoadBundleAsync(_hub->Token);
  co_await bundle.Ended();
  if (!self || !_road) co_return;
  // The result of the loading isn't checked, so the content comes back after a failure too.
  ToggleLoading(false);
  Setup();
}

void TrophyRoadButton::ToggleLoading(bool isLoading) {
  _isLoading = isLoading;
  _road->Content().GetObject().SetActive(!isLoading);
  if (isLoading)
    _circularLoaderView->Present({_assets->AssetBundleName()}, _hub->Services->AssetBundleLibrary);
  else
    _circularLoaderView->Dismiss();
}

void TrophyRoadButton::EnterTrophyRoad() {
  const Services& services = _hub->Services;
  // Checked first, so during a download the player is told about it even if the road is also
  // unavailable.
  if (_isLoading) return ShowToast(services, "downloading_sprite");
  if (IsFallback() || !services->Caches->TrophyRoadCache->IsTrophyRoadInstanceOn())
    return ShowToast(services, "unavailable_error");
  _hub->Home->Popups().ShowAfterRemoteCharacters([hub = _hub, opening = _opening] {
    // This may run some time after the press, so it checks again that the hub exists and that no
    // other screen has opened in the meantime.
    if (hub && !hub->Hub->Presenting()) opening.Start([&] { return OpenTrophyRoad(*hub); });
  });
}

// Asks neither for the loading state nor for the fallback, so the profile can be opened while the
// road is switched off.
void TrophyRoadButton::OpenProfile() {
  _hub->Hub->PresentViewController(CreateProfilePopupHubViewController(_hub->Services, ProfileTab::Profile));
}

}  // namespace ui
