/*
 * Runs the serve hint system in a small world with one player and measures when its guide becomes
 * visible. The fixture puts the fake caches and the guide into the game context, and the tests
 * then vary the server, the match and win counts and the tutorial. Shown() advances the same world
 * on every call, so later checks in a test build on the steps already taken.
 */
#include "match/model/components/server_component.h"
#include "metagame/caches/player_cache.h"
#include "metagame/caches/tutorial_cache.h"
#include "presentation/input/swipe_helper.h"
#include "presentation/presentation_world.h"

namespace presentation {
namespace {

using core::Vector3;
using match::GameEntity;

struct FakePlayer final : metagame::IMetagamePlayerCacheReadonly {
  const std::string& PublicId() const override { return none; }
  const std::string& Name() const override { return none; }
  const std::string& ProviderUserPicUrl() const override { return none; }
  int32_t Trophies() const override { return 0; }
  int32_t TotalMatches() const override { return matches; }
  int32_t Wins() const override { return wins; }
  // The string getters return references to this member, so it has to live as long as the fake.
  std::string none;
  int32_t matches = 0, wins = 0;
};
struct FakeTutorials final : metagame::IPlayerTutorialCacheReadonly {
  metagame::Tutorials GetCurrentOnboardingTutorial() const override { return current; }
  int32_t GetTutorialStep(metagame::Tutorials) const override { return 0; }
  metagame::Tutorials current = metagame::Tutorials::V2GameplayMatchTutorial;
};

struct GameHintsTest : core::EngineTest {
  GameHintsTest() : world({"GameHintsVisualSystem"}), player(world.AddShownPlayer(1, {3, 0, -11})) {
    world.contexts.game.CreateEntity().AddMetagameCache(caches, tutorials);
    world.contexts.game.CreateEntity().AddSwipeToServeVisual(&guide, 0, 0);
  }
  // Returns at which of 200 steps the guide appears, and for how many it is shown.
  std::pair<int, int> Shown() {
    int first = 0, count = 0;
    for (int step = 1; step <= 200; ++step) {
      world.Step();
      if (!guide.GetObject().IsActiveSelf()) continue;
      if (count++ == 0) first = step;
      // A guide that stays visible ends the loop with a count of 61, while {0, 0} means it stayed
      // hidden for all 200 steps.
      if (count > 60) break;
    }
    return {first, count};
  }

  // Members are built in this order: the player and the guide come from the world, so they must
  // follow it.
  const std::shared_ptr<FakePlayer> caches = std::make_shared<FakePlayer>();
  const std::shared_ptr<FakeTutorials> tutorials = std::make_shared<FakeTutorials>();
  testing::PresentationWorld world;
  GameEntity& player;
  SwipeHelper& guide = world.assets.CreateSwipeToServe();
};

TEST_F(GameHintsTest, ShowHowToServeAfterAFault) {
  player.AddServer(0);
  EXPECT_EQ(Shown().second, 0) << "nobody tells the player how to serve first";
  player.server().TimesTried = 1;
  // A fault alone is not enough: after 2 matches the guide stays hidden, after 3 it shows.
  caches->matches = 2;
  EXPECT_EQ(Shown().second, 0);
  caches->matches = 3;
  for (int step = 0; step < 30; ++step) world.Step();
  EXPECT_TRUE(guide.GetObject().IsActiveSelf());
  EXPECT_EQ(guide.GetTransform().Position(), Vector3(-0.1f, 0, -7));
  EXPECT_NEAR(guide.GetTransform().Rotation().EulerAngles().y, 345, 1e-3);

  world.gameState.AddStartRally(1);
  world.Step();
  EXPECT_FALSE(guide.GetObject().IsActiveSelf());
}

TEST_F(GameHintsTest, ShowHowToServeInTheMatchWithTheCoach) {
  player.AddServer(0);
  EXPECT_EQ(Shown().second, 0);
  world.gameState.isOnboardShortMatch(true);
  EXPECT_EQ(Shown().first, 90);
}

// The player has skipped the lessons.
TEST_F(GameHintsTest, HelpPlayersWithoutLessonsUntilTheyHaveWon) {
  tutorials->current = metagame::Tutorials::FinishedOnboarding;
  player.AddServer(1);
  // With 0 matches and 0 wins the guide comes at step 30, not at 90 as in the onboarding matches.
  EXPECT_EQ(Shown().first, 30);
}

TEST_F(GameHintsTest, LeaveExperiencedPlayersAlone) {
  tutorials->current = metagame::Tutorials::FinishedOnboarding;
  caches->wins = 1;
  player.AddServer(1);
  EXPECT_EQ(Shown().second, 0);
  // The onboarding match outweighs the win that kept the guide hidden for the 200 steps before.
  world.gameState.isOnboardFullMatch(true);
  EXPECT_EQ(Shown().first, 90) << "unless it is the match to learn in";
}

}  // namespace
}  // namespace presentation
