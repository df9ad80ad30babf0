/*
 * Checks hints in two stages: which one a badly aimed ball earns, and how a requested one appears
 * on the screen. The world runs just the systems for timers and short messages. A request is an
 * entity that one step of the world turns into a view, and the driver then plays its animation.
 */
#include "engine/core/engine_test.h"
#include "engine/ui/driver.h"
#include "match/model/components/gameplay_short_lived_message_request_component.h"
#include "match/model/game_matcher.h"
#include "match/rules/rules_systems.h"
#include "match/simulation/match_world.h"
#include "match/simulation/strokes/stroke_hint_util.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "presentation/gameplay_assets_factory.h"
#include "presentation/hud/hud_systems.h"
#include "presentation/hud/messages/short_lived_message_systems.h"

namespace presentation {
namespace {

using match::GameEntity;

struct HintsTest : core::EngineTest {
  match::testing::MatchWorld world{
      {"FixedTimerSystems", "GameplayShortLivedMessageRequestSystem", "GameplayShortLivedMessageShowSystem",
       "GameplayShortLivedMessageRequestCleanupSystem"},
      7,
      [](match::SystemRegistry& registry, core::Services&) {
        match::RegisterRulesSystems(registry);
        RegisterHudSystems(registry);
      }};
};

// No language is loaded, so texts appear as their keys.
TEST_F(HintsTest, SayWhatWasWrongWithASwipe) {
  namespace Util = match::StrokeHintUtil;
  // The half spans 4 metres to each side and 12 in depth. A ball from z -11 with 9 sideways for
  // every 14 forward is about 7 metres off the middle on reaching it, so it must be aimed further
  // the other way.
  const core::Rect farHalf{-4, 0, 8, 12};
  const std::pair<core::Vector3, const char*> cases[] = {{{0, 6, -5}, "gameplay_hint_swipe_upwards"},
                                                         {{0, 3, 5}, "gameplay_hint_swipe_farther"},
                                                         {{0, 9, 30}, "gameplay_hint_swipe_shorter"},
                                                         {{-9, 5, 14}, "gameplay_hint_aim_further_right"},
                                                         {{9, 5, 14}, "gameplay_hint_aim_further_left"}};
  for (const auto& [velocity, hint] : cases)
    EXPECT_EQ(Util::GetHintMessage(Util::GetHint(world.AddBall(1, {0, 1, -11}, velocity), farHalf)), hint);
}

struct ShownHintsTest : HintsTest {
  ui::Driver t;

  // The view is made through this factory, so it has to be in the world before the first request.
  ShownHintsTest() {
    world.contexts.game.CreateEntity().AddGameplayAssetsFactory(std::make_shared<GameplayAssetsFactory>());
  }
  void Ask(const char* message) {
    GameEntity& request = world.contexts.game.CreateEntity();
    request.AddGameplayShortLivedMessageRequest(message);
    request.AddFixedTimer(1);
    world.Step();
    for (int frame = 0; frame < 3; ++frame) t.Step(0.1);  // the hint appears
  }
};

TEST_F(ShownHintsTest, TheNewestTakesTheLastOnesPlace) {
  Ask("first");
  EXPECT_EQ(t.Read("GameplayShortLivedMessageView"), "first");
  Ask("second");
  EXPECT_EQ(t.Read("GameplayShortLivedMessageView"), "second");  // replaces the first message
  // The requests are cleaned up once shown, so none can bring its message back in a later step.
  EXPECT_TRUE(world.contexts.game.GetGroup(match::GameMatcher::GameplayShortLivedMessageRequest).IsEmpty());
  t.Until([&] { return !t.Shown("GameplayShortLivedMessageView"); }, 4);
}

TEST_F(ShownHintsTest, NoneCoversTheBallsMarkInALineReview) {
  Ask("before the review");
  // Without this, the last check would also pass if hints never appeared at all. The review has to
  // remove the old hint as well as hold back the new one.
  ASSERT_TRUE(t.Shown("GameplayShortLivedMessageView"));
  world.gameState.isOfficialReview(true);
  Ask("during the review");
  EXPECT_FALSE(t.Shown("GameplayShortLivedMessageView"));
}

}  // namespace
}  // namespace presentation
