#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/progress/trophy_road_cache.h"
#include "ui/screens/screen_list.h"
#include "ui/screens/trophyroad/trophy_road.h"

namespace ui {

namespace {

ViewController::Pointer MakeRoad(const Services& services) {
  return CreateTrophyRoadMainViewController(services);
}

constexpr ListedScreen kScreens[] = {
    {"TrophyRoadMainView", MakeRoad, 5},
};

}  // namespace

constinit const ScreenFolder TrophyRoadScreens{"trophyroad", kScreens};

}  // namespace ui
