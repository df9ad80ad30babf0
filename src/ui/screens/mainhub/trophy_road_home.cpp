/*
 * Decides whether the trophy road should open by itself, and runs it on top of the hub. Opening
 * first fetches the road's asset bundle, then presents the road together with a home object,
 * through which the road hides the hub or borrows its scene to fly through another tour's arena.
 * The hub can go away during any wait, so references to it are tested again after each one before
 * they are used.
 */
#include "ui/screens/mainhub/trophy_road_home.h"

#include "assets/bundles/asset_bundle_library.h"
#include "assets/factories/tour_assets.h"
#include "configuration/runtime_configuration.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/champion_badge.h"
#include "metagame/progress/trophy_road_cache.h"
#include "ui/framework/present_until_closed.h"
#include "ui/screens/common/remote_download_popup.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/scene/hub_scene.h"
#include "ui/screens/mainhub/scene/main_hub_camera.h"
#include "ui/screens/trophyroad/tour_preview.h"
#include "ui/screens/trophyroad/trophy_road.h"

namespace ui {

namespace {

// Names the bundle for both the download and the check whether one is needed; the two have to
// agree.
constexpr const char* kBundle = "trophyroadassetbundle";

class TrophyRoadHome final : public ITrophyRoadHome {
 public:
  explicit TrophyRoadHome(HubRef hub) : _hub(std::move(hub)) {}

  // Hiding also switches off the scene's camera, and the champion with it. Showing goes through
  // the hub's own ToggleVisibility instead.
  void ToggleVisibility(bool visible) override {
    if (!_hub || !_hub->Hub || !_hub->Scene) return;
    _hub->Hub->DisplayScreens(visible);
    if (visible)
      _hub->Hub->ToggleVisibility(true, true);
    else
      _hub->Scene->Camera().SetCameraActive(false);
  }

  core::Task<bool> ShowArena(std::string tourId) override {
    if (!_hub || !_hub->Scene) co_return false;
    // Has to be read before the other arena loads. If the hub stands in Tour2 and Tour5 is
    // previewed, this keeps Tour2 for HideArena to load again.
    _tourBefore = _hub->Scene->MainHubTourId();
    // After the wait only this local copy is used, not the member, since the coroutine doesn't
    // keep its object alive.
    const HubRef hub = _hub;
    const core::Task<bool> loading = hub->Scene->LoadTourArenaAsync(tourId);
    if (!co_await loading || !hub || !hub->Scene) co_return false;
    hub->Scene->Camera().FlyAround(TrophyRoadTourPreviewPresenter::PreviewTime,
                                   hub->Services->TourAssets->GetTourUnlockFlight(tourId));
    co_return true;
  }

  // Relies on an earlier ShowArena, which stored the tour to return to. The reload isn't awaited,
  // so the arena may change after this returns.
  void HideArena() override {
    if (!_hub || !_hub->Scene) return;
    _hub->Scene->Camera().StopFlying();
    _hub->Scene->LoadTourArenaAsync(_tourBefore).Forget();
  }

 private:
  const HubRef _hub;
  std::string _tourBefore;
};

}  // namespace

core::Task<> OpenTrophyRoad(const HubContext& hub) {
  // Copied because `hub` is only a reference, which may no longer be valid once the coroutine has
  // been suspended.
  const Services services = hub.Services;
  const core::Ref<MainHubViewController> screen = hub.Hub;
  // Cleared before the download, so that a player who cancels it isn't asked again.
  services->Caches->TrophyRoadCache->ForgetAchievedMarker();
  const auto home = std::make_shared<TrophyRoadHome>(screen->Context());
  const auto bundle =
      core::Make<assets::Downloader>(std::array<std::string, 1>{kBundle}, services->AssetBundleLibrary);
  const core::Task<bool> ready = DownloadBehindPopup(core::Ref<ViewController>(screen), bundle);
  if (!co_await ready || !services || !screen) co_return;
  co_await PresentUntilClosed(core::Ref<ViewController>(screen),
                              CreateTrophyRoadMainViewController(services, home));
}

// A new champion badge is shown first. The road doesn't open by itself if it would need a download, for which
// the player hasn't asked.
bool IsTrophyRoadDue(const HubContext& hub) {
  const Services& services = hub.Services;
  const configuration::RemoteConfiguration& remote = services->Configuration->RemoteConfiguration();
  // The library is asked about the download only if TrophyRoadDownload is set; with that flag off,
  // the last condition holds at once.
  return services->Caches->TrophyRoadCache->MarkerAchievedAfterMatch() &&
         !services->Caches->ChampionBadgeCache->HasJustUnlocked() &&
         !remote.TrophyRoadConfiguration.FallbackEnabled &&
         (!remote.NonPopupDownloads.TrophyRoadDownload ||
          !services->AssetBundleLibrary->WillNeedDownload(kBundle));
}

void MarkTrophyRoadSeen(const HubContext& hub) {
  metagame::TrophyRoadCache& road = *hub.Services->Caches->TrophyRoadCache;
  road.CleanPresentation(road.RegularToursProgress());
}

}  // namespace ui
