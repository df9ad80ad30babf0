/*
 * Checks, in a practice match with a ball machine, how a missed ball changes the flags and when
 * strokes cost stamina. The fixture adds the machine's commands, marks the player and requests a
 * ball before each test.
 */
#include "match/model/components/stamina_component.h"
#include "match/rules/flow/inbounds_update_system.h"
#include "modes/practice/ball_machine_systems.h"
#include "modes/practice/practice_match.h"

namespace modes {
namespace {

using testing::PracticeMatch;

struct MinigameTest : core::EngineTest {
  MinigameTest() {
    BallMachineCommandsFactory(game.Game(), BallMachineScript::EndlessStraightLine).AddCommands();
    game.Player().isMinigamePlayer(true);
    match::PracticeInboundsUpdateSystem(game.match->Contexts())
        .Execute();  // done by the minigame's own systems in real matches
    RequestBall(game.match->Contexts(), 0, 1);
  }
  PracticeMatch game{match::ClientMatchKind::PopABarrel};
};

TEST_F(MinigameTest, ABallThatHasPassedThePlayerIsMissedUntilTheNextOne) {
  // No aim is set, so the ball passes the player within these two seconds.
  game.Step(20 * 2);
  EXPECT_FALSE(game.Ball().isInGame());
  EXPECT_TRUE(game.Player().isMinigameNoStroke());
  RequestBall(game.match->Contexts(), 0, 1);
  game.Step(2);
  EXPECT_TRUE(game.Ball().isInGame());
  EXPECT_FALSE(game.Player().isMinigameNoStroke());
}

TEST_F(MinigameTest, StrokesTireThePlayerExceptInPractice) {
  // Returns the stamina lost in eight seconds. It also demands a stroke, since without one a loss
  // of 0 would prove nothing.
  const auto tiredness = [&](bool practises) {
    game.Player().isPracticePlayer(practises);
    const float before = game.Player().stamina().CurrentValue;
    game.aim = core::Vector3{2, 0, 8};
    const int strokes = game.strokes;
    game.Step(20 * 8);
    EXPECT_GT(game.strokes, strokes);
    return before - game.Player().stamina().CurrentValue;
  };
  EXPECT_EQ(tiredness(true), 0);
  EXPECT_GT(tiredness(false), 0);
}

}  // namespace
}  // namespace modes
