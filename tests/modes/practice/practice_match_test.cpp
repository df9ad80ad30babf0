#include "modes/practice/practice_match.h"

#include "match/model/components/ball_machine_repetitions_component.h"
#include "match/model/components/ground_target_visual_component.h"
#include "match/model/components/practice_score_component.h"
#include "match/model/components/stamina_component.h"
#include "match/simulation/config/ground_target_parameters.h"
#include "modes/practice/ground_target_factory.h"
#include "presentation/aim/ground_target_visual.h"
#include "presentation/gameplay_assets_factory.h"

namespace modes {
namespace {

using match::ClientMatchKind;
using testing::PracticeMatch;
using G = match::GameMatcher;

struct PracticeMatchTest : core::EngineTest {
  // Starts the balls, and counts the player's score from the first one on.
  static match::GameEntity& Begin(const PracticeMatch& practice) {
    BallMachineCommandsFactory(practice.Game(), BallMachineScript::EndlessStraightLine).AddCommands();
    match::GameEntity& score = practice.Game().CreateEntity();
    score.AddPracticeScore(0, 0, 0);
    score.AddTimerDuration(-1, 0);
    practice.Player().isPracticePlayer(true);
    return score;
  }
  static int32_t Thrown(const PracticeMatch& practice) {
    const auto commands = practice.Game().GetGroup(G::BallMachineCommand);
    return std::numeric_limits<int32_t>::max() - commands.Single().ballMachineRepetitions().Value;
  }
};

TEST_F(PracticeMatchTest, TheFirstBallComesAfterTwoSecondsAndStartsTheClock) {
  PracticeMatch practice(ClientMatchKind::Practice);
  const match::GameEntity& score = Begin(practice);
  practice.Step(40);
  EXPECT_EQ(Thrown(practice), 0);
  EXPECT_FALSE(score.hasClock());
  practice.Step();
  EXPECT_EQ(Thrown(practice), 1);
  EXPECT_EQ(score.clock().Tick, 0);
  practice.Step();
  EXPECT_EQ(score.clock().Tick, 1);
}

TEST_F(PracticeMatchTest, OneBallFollowsTheOther) {
  for (const bool strikes : {true, false}) {
    PracticeMatch practice(ClientMatchKind::Practice);
    const match::GameEntity& score = Begin(practice);
    if (strikes) practice.aim = core::Vector3{1, 0, 8};
    practice.Step(20 * 62);
    EXPECT_GT(Thrown(practice), 15) << strikes;
    EXPECT_LT(Thrown(practice), 30) << strikes;
    EXPECT_NEAR(practice.strokes, strikes ? Thrown(practice) : 0, 1);
    EXPECT_NEAR(score.practiceScore().BallsOut, practice.strokes, 1);  // without targets, all balls are out
  }
}

}  // namespace
}  // namespace modes
