#include <gtest/gtest.h>

#include "../mainhub/hub_test.h"
#include "engine/ui/image.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/progress/trophy_road_cache.h"
#include "ui/screens/mainhub/popups/grand_tour_popups.h"
#include "ui/screens/screen_list.h"

namespace ui {
namespace {

struct GrandTourPopupsTest : HubTest {
  // Creates the listed screen, which brings a sample season.
  ViewController::Pointer Make(std::string_view name) {
    return std::ranges::find(TrophyRoadScreens.Screens, name, &ListedScreen::Name)->Make(services);
  }
  const std::shared_ptr<metagame::TrophyRoadCache> road = services->Caches->TrophyRoadCache;
};

TEST_F(GrandTourPopupsTest, ASeasonsPrizesAreGivenOnceHoweverOftenTheButtonIsPressed) {
  const auto& player = *services->Caches->PlayerCache;
  const int32_t coins = player.SoftCurrency(), gems = player.HardCurrency();
  const auto popup = Make("GrandTourSeasonEndView");  // opens after the season's rewards were granted
  EXPECT_TRUE(road->ShouldShowGrandTourSeasonEnd());
  services->Wireframe->PresentViewController(popup);
  t.Step(0.5);
  EXPECT_FALSE(road->ShouldShowGrandTourSeasonEnd());
  EXPECT_EQ(t.Read("Ranking/Position"), "3");
  auto& button = t.Get<Button>("GrandTourSeasonEndView/Collect");
  button.Clicked();
  button.Clicked();
  t.Step(0.2);
  EXPECT_EQ(player.SoftCurrency(), coins + 2000);
  EXPECT_EQ(player.HardCurrency(), gems + 200);
}

TEST_F(GrandTourPopupsTest, BothTabsHaveTheColoursOfTheShownRoad) {
  const auto road = Make("TrophyRoadGrandTour");
  services->Wireframe->PresentViewController(road);
  t.Step(1);
  const auto colorOf = [&](const char* tab) {
    return t.Get<Image>(std::string("FrontContent/") + tab).surface.fill.stops[0].color;
  };
  const core::Color night = theme::Rgb(0x2A1B78);  // the season's colour
  EXPECT_EQ(colorOf("RegularTours"), night);
  t.Until([&] { return t.Get<Button>("FrontContent/RegularTours").IsInteractable(); });
  t.Get<Button>("FrontContent/RegularTours").Clicked();
  t.Step(1);
  EXPECT_NE(colorOf("GrandTour"), night);
  road->Destroy();
}

TEST_F(GrandTourPopupsTest, HomeTellsOnceThatTheGrandTourHasOpened) {
  Show();
  EXPECT_FALSE(IsGrandTourNew(*hub->Context()));
  Make("TrophyRoadGrandTour");
  EXPECT_TRUE(IsGrandTourNew(*hub->Context()));
  const core::Task<> shown = ShowGrandTourUnlocked(*hub->Context());
  t.Step(0.5);
  t.Click("GrandTourUnlockedPopupView/GotIt");
  t.Until([&] { return shown.IsEnded(); });
  EXPECT_FALSE(IsGrandTourNew(*hub->Context()));

  const core::Task<> ended = ShowGrandTourSeasonEnd(*hub->Context());
  t.Until([&] { return t.Shown("GrandTourSeasonEndView"); });
  EXPECT_FALSE(IsGrandTourSeasonOver(*hub->Context()));
}

}  // namespace
}  // namespace ui
