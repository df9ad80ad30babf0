#include "ui/screens/mainhub/home/main_hub_widgets.h"

#include "metagame/model/leagues/league_info.h"
#include "ui/screens/mainhub/home/feature_widgets.h"
#include "ui/screens/mainhub/hub_test.h"
#include "ui/screens/mainhub/main_menu.h"

namespace ui {
namespace {

struct MainHubWidgetsTest : HubTest {
  MainHubWidgetsTest() {
    configuration::RemoteConfiguration remote = services->Configuration->RemoteConfiguration();
    remote.MainMenuWidgets.Enabled = true;
    const auto configuration = std::make_shared<configuration::ReleaseRuntimeConfiguration>();
    configuration->UpdateRemoteConfiguration(std::move(remote));
    services->Configuration = configuration;
    Show();
    hub->DismissPresentedViewController(true);
  }
};

TEST_F(MainHubWidgetsTest, ATileIsNewUntilItIsTouched) {
  t.Until([&] { return t.Shown("RightWidgets/toweroffortune"); });
  EXPECT_EQ(t.Read("RightWidgets/toweroffortune"), "NEW");
  EXPECT_FALSE(t.Shown("MainMenuView/Top/TowerOfFortune"));
  t.Click("RightWidgets/toweroffortune");
  EXPECT_NE(t.Read("RightWidgets/toweroffortune"), "NEW");
}

TEST_F(MainHubWidgetsTest, AColumnThatIsTooLongHasAnArrowWhereThereIsMore) {
  t.Until([&] { return t.Shown("RightWidgets/toweroffortune"); });
  auto& widgets = hub->Context()->Home->Part<MainHubWidgets>();
  for (const char* feature : {"toweroffortune", "league", "champion_badge"})
    widgets.LoadAndPresentWidget(feature, /*rightSide=*/true);
  widgets.LayoutChangeSpacing(400);
  t.Step(0.1);
  EXPECT_FALSE(t.Shown("LeftWidgets/league"));
  EXPECT_FALSE(t.Shown("RightWidgets/Up"));
  ASSERT_TRUE(t.Shown("RightWidgets/Down"));
  t.Click("RightWidgets/Down");
  t.Step(0.5);
  EXPECT_TRUE(t.Shown("RightWidgets/Up"));
}

TEST(MainHubWidgets, ThePlaceInTheLeagueLeadsUpOrDown) {
  const struct {
    int32_t promotion, demotion;
    size_t place;
    BadgeType badge;
  } cases[] = {{3, 2, 2, BadgeType::Promotion}, {3, 2, 3, BadgeType::None}, {3, 2, 7, BadgeType::None},
               {3, 2, 8, BadgeType::Demotion},  {0, 2, 0, BadgeType::None}, {3, 0, 9, BadgeType::None}};
  for (const auto& [promotion, demotion, place, badge] : cases) {
    metagame::LeagueRanking ranking{promotion, demotion, std::vector<metagame::LeaguePlayerEntry>(10)};
    EXPECT_EQ(EvaluatePromotionAndDemotion(ranking), BadgeType::None);  // the player isn't in the ranking
    ranking.Entries[place].IsPlayer = true;
    EXPECT_EQ(EvaluatePromotionAndDemotion(ranking), badge) << place;
  }
}

}  // namespace
}  // namespace ui
