/*
 * Checks two client-side caches that work from memory. The tutorial cache takes steps from a JSON
 * answer and derives from them where the player is in the onboarding, while the navigation cache
 * keeps a short history of the screens shown.
 */
#include "engine/core/error.h"
#include "engine/core/json.h"
#include "metagame/player/metagame_view_navigation_cache.h"
#include "metagame/player/player_tutorial_cache.h"

using namespace metagame;

TEST(PlayerTutorialCache, KnowsWhereAPlayerIsInTheOnboarding) {
  // A tutorial is left behind once its step is high enough: the wrap-up is still current at step 1
  // and finished at step 2, though the name counts as changed from step 1. In the last case an
  // entry without the "v2_" prefix ends the onboarding, even at step 0.
  const struct {
    const char* tutorials;
    Tutorials current;
    bool hasChangedName;
  } cases[] = {
      {"{}", Tutorials::V2GameplayStartupTutorial, false},
      {R"({"v2_gameplay_startup_tutorial":{"step":3}})", Tutorials::V2MetagameUpgradeTutorial, false},
      {R"({"v2_gameplay_startup_tutorial":{"step":3},"v2_metagame_upgrade_tutorial":{"step":2},
           "v2_gameplay_match_tutorial":{"step":1},"v2_metagame_wrapup_tutorial":{"step":1}})",
       Tutorials::V2MetagameWrapupTutorial, true},
      {R"({"v2_gameplay_startup_tutorial":{"step":3},"v2_metagame_upgrade_tutorial":{"step":2},
           "v2_gameplay_match_tutorial":{"step":1},"v2_metagame_wrapup_tutorial":{"step":2}})",
       Tutorials::FinishedOnboarding, true},
      {R"({"gameplay_startup_tutorial":{"step":0}})", Tutorials::FinishedOnboarding, true},
  };
  for (const auto& [tutorials, current, hasChangedName] : cases) {
    PlayerTutorialCache cache;
    cache.UpdateCache(json::Parse(tutorials));
    EXPECT_EQ(cache.GetCurrentOnboardingTutorial(), current) << tutorials;
    EXPECT_EQ(cache.HasChangedNameInTutorial(), hasChangedName) << tutorials;
  }
}

TEST(PlayerTutorialCache, KeepsWhatItKnowsWhenAnAnswerCantBeRead) {
  PlayerTutorialCache cache;
  cache.SetTutorialStep("club_slam_tutorial", 1);
  // "y" has no step, so the update throws. "x" could be read but must not be kept either: an
  // update is taken as a whole or not at all.
  EXPECT_THROW(cache.UpdateCache(json::Parse(R"({"x":{"step":1},"y":{}})")), core::Error);
  EXPECT_TRUE(cache.IsTutorialDone("club_slam_tutorial"));
  EXPECT_FALSE(cache.IsTutorialDone("x"));
}

TEST(MetagameViewNavigationCache, RemembersTheLastFiveScreens) {
  MetagameViewNavigationCache cache;
  EXPECT_EQ(cache.LastViewPresented(), "Empty History");
  // A screen shown twice in a row doesn't become its own predecessor, so the view before the shop
  // is still "A".
  for (const char* view : {"A", "ShopViewController", "ShopViewController"}) cache.RegisterVisitedView(view);
  EXPECT_EQ(cache.LastViewPresented(), "A");
  EXPECT_EQ(cache.LastViewPresentedExcept({"A"}), "Empty History");
  EXPECT_TRUE(cache.DidPastTroughView("Shop"));
  // With the shop these make five screens, which pushes "A" out.
  for (const char* view : {"B", "C", "D", "E"}) cache.RegisterVisitedView(view);
  EXPECT_FALSE(cache.DidPastTroughView("A"));
  EXPECT_EQ(cache.CurrentViewPresented(), "E");
}
