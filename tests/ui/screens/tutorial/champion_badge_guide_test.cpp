#include <gtest/gtest.h>

#include "../mainhub/hub_test.h"
#include "metagame/events/champion_badge.h"
#include "metagame/model/player/tutorials.h"
#include "metagame/player/player_tutorial_cache.h"

namespace ui {
namespace {

// The player's last match has unlocked a badge.
struct ChampionBadgeGuideTest : HubTest {
  void ShowWith(int32_t gems) {
    services->Caches->ChampionBadgeCache->UpdateCache(
        json::Object({{"championBadge",
                       json::Object({{"hardCurrency", gems},
                                     {"level", 1},
                                     {"tourID", services->Caches->PlayerCache->HighestUnlockedTour().TourId},
                                     {"usedLastChance", false},
                                     {"refuseCount", 0}})}}));
    tutorials.SetTutorialStep(metagame::TutorialExtensions::GetTutorialId(kTutorial), 1);
    Show();
  }
  bool IsPointing() const { return t.Shown("TutorialOverlayView/Hand"); }

  static constexpr auto kTutorial = metagame::Tutorials::ChampionBadgeTutorial;
  metagame::PlayerTutorialCache& tutorials = *services->Caches->TutorialCache;
};

TEST_F(ChampionBadgeGuideTest, ShowsWhereItIsAndWhatItIsGoodFor) {
  ShowWith(1);
  t.Until([&] { return IsPointing(); });
  hub->Show(MainHubTab::Shop);
  t.Step(1);
  EXPECT_FALSE(IsPointing());
  EXPECT_TRUE(tutorials.IsChampionBadgeTutorialActive()) << "another guide would begin over it";
  hub->Show(MainHubTab::MainMenu);
  core::Frame::Step(1.0 / 60, 120);
  EXPECT_TRUE(IsPointing());
  t.Click("content/ChampionBadge");
  t.Until([&] { return t.Shown("CoachOverlayView"); });
  EXPECT_FALSE(IsPointing() || tutorials.IsChampionBadgeTutorialActive());
  const metagame::ChampionBadge& badge = *services->Caches->ChampionBadgeCache->CurrentBadge();
  EXPECT_EQ(t.Read("CoachOverlayView/Message"), "At " + std::to_string(badge.MinHardCurrency) +
                                                    " gems, you can get them all. It holds up to " +
                                                    std::to_string(badge.MaxHardCurrency) + "!");
  t.Step(3);
  t.Click("CoachOverlayView/Background");
  t.Until([&] { return !t.Shown("CoachOverlayView"); });
  hub->DismissPresentedViewController(true);
  t.Step(1);
  EXPECT_FALSE(IsPointing());
}

TEST_F(ChampionBadgeGuideTest, ComesOnce) {
  ShowWith(1);
  t.Until([&] { return IsPointing(); });
  EXPECT_EQ(tutorials.GetTutorialStep(kTutorial), 2);
  Show();  // the player has played another match
  t.Step(1);
  EXPECT_FALSE(IsPointing());
}

}  // namespace
}  // namespace ui
