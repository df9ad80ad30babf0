#include "configuration/runtime_configuration.h"
#include "engine/core/delay.h"
#include "engine/core/dispatch_queue.h"
#include "engine/core/frame.h"
#include "engine/ui/canvas.h"
#include "engine/ui/recycling_list.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/progress/trophy_road_cache.h"
#include "net/metagame/metagame_async_client.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/screen_list.h"
#include "ui/screens/trophyroad/tour_preview.h"
#include "ui/screens/trophyroad/tour_view.h"
#include "ui/screens/trophyroad/trophy_road.h"

namespace ui {

namespace {

ViewController::Pointer MakeRoad(const Services& services) {
  return CreateTrophyRoadMainViewController(services);
}

// Once the road has opened.
template <class F>
ViewController::Pointer MakeRoadAnd(const Services& services, F action) {
  const auto road = CreateTrophyRoadMainViewController(services);
  const core::Ref<TrophyRoadMainView> view = &road->TView();
  core::Delay(5).Then([view, action] {
    if (view) action(view->GetRoad(false));
  });
  return road;
}
ViewController::Pointer MakeOpenBar(const Services& services) {
  return MakeRoadAnd(services, [](const TrophyRoadMainView::Road& road) {
    road.Back->GetObject().GetInChildren<TrophyRoadTourView>()->ExpandClicked();
  });
}
ViewController::Pointer MakeLockedTour(const Services& services) {
  return MakeRoadAnd(services,
                     [](const TrophyRoadMainView::Road& road) { road.Front->SetPositionAlong(1500); });
}

ViewController::Pointer MakeTourUnlock(const Services& services) {
  const auto road = CreateTrophyRoadMainViewController(services);
  const core::Ref<TrophyRoadTourUnlockView> view =
      &TrophyRoadTourUnlockView::Create(road->RegularTours()[1], Localizer::Localize("tour_label", {2}),
                                        Localizer::Localize("arena_old_harbour_name"));
  view->Canvas().depth = 10;
  view->SetActiveStateTo(false);
  return ShownBy(
      [view] {
        view->SetActiveStateTo(true);
        view->PlayMotionAsync({}).Forget();
      },
      [view] {
        if (view) view->Destroy();
      });
}

// Adds a season of the grand tour to what the back end says.
class GrandTourClient final : public metagame::ITrophyRoadClient {
 public:
  explicit GrandTourClient(std::shared_ptr<net::IMetagameClientQueue> queue) : _backend(std::move(queue)) {}

  core::Task<metagame::TrophyRoadProgressionStatus> Get(const std::string& accessToken) override {
    metagame::TrophyRoadProgressionStatus status = co_await _backend.Get(accessToken);
    status.regularTours->separateGrandTour = true;
    metagame::TrophyRoadPlayerProgressionStatus season{.id = "sample", .trophies = 62};
    season.maxTrophiesAchieved = 62;
    season.minTrophiesToReset = 150;
    season.endTime = (core::DateTime::Now() + std::chrono::days(12)).Format("yyyy-MM-ddTHH:mm:ss.fffZ");
    for (metagame::RoadMarker marker : status.regularTours->markers) {
      if (marker.tourID != "Tour4" || marker.type != "reward") continue;
      marker.UID += "-grand";
      marker.tourID = "GrandTour";
      marker.trophyCount = 50 * int32_t(season.markers.size() + 1);
      season.markers.push_back(std::move(marker));
    }
    status.grandTourCurrent = std::move(season);
    co_return status;
  }
  core::Task<metagame::RewardList> ClaimDefaultMarker(const std::string& accessToken,
                                                      const std::string& marker) override {
    return _backend.ClaimDefaultMarker(accessToken, marker);
  }
  core::Task<metagame::RewardList> ClaimGrandTourMarker(const std::string& accessToken,
                                                        const std::string& marker,
                                                        const std::string& instance) override {
    return _backend.ClaimGrandTourMarker(accessToken, marker, instance);
  }

 private:
  metagame::MetagameTrophyRoadClient _backend;
};

ViewController::Pointer MakeGrandTour(const Services& services) {
  configuration::RemoteConfiguration remote = services->Configuration->RemoteConfiguration();
  remote.GrandTourConfiguration.Enabled = true;
  std::const_pointer_cast<configuration::IRuntimeConfiguration>(services->Configuration)
      ->UpdateRemoteConfiguration(std::move(remote));
  const auto cache = services->Caches->TrophyRoadCache;
  cache->UpdateClient(std::make_shared<GrandTourClient>(services->ClientQueue));
  const core::Task<> loading = cache->UpdateData();
  while (!loading.IsEnded()) {
    core::DispatchQueue::WaitForPost(std::chrono::milliseconds(1));
    core::Frame::Step(0.01);
  }
  return CreateTrophyRoadMainViewController(services, nullptr, /*openExclusiveGrandTour=*/true);
}

constexpr ListedScreen kScreens[] = {
    {"TrophyRoadMainView", MakeRoad, 4},
    {"TrophyRoadTourBar", MakeOpenBar, 5.5f},
    {"TrophyRoadLockedTour", MakeLockedTour, 5.5f},
    {"TrophyRoadTourUnlockView", MakeTourUnlock, 2},
    {"TrophyRoadGrandTour", MakeGrandTour, 4},
};

}  // namespace

constinit const ScreenFolder TrophyRoadScreens{"trophyroad", kScreens};

}  // namespace ui
