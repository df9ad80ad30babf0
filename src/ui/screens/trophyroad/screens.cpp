#include "engine/core/delay.h"
#include "engine/ui/canvas.h"
#include "engine/ui/recycling_list.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/progress/trophy_road_cache.h"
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

constexpr ListedScreen kScreens[] = {
    {"TrophyRoadMainView", MakeRoad, 4},
    {"TrophyRoadTourBar", MakeOpenBar, 5.5f},
    {"TrophyRoadLockedTour", MakeLockedTour, 5.5f},
    {"TrophyRoadTourUnlockView", MakeTourUnlock, 2},
};

}  // namespace

constinit const ScreenFolder TrophyRoadScreens{"trophyroad", kScreens};

}  // namespace ui
