/*
 * Tests the score given to a ball, the slowdown that a low score puts on a return, and the inputs
 * made for players who have run out of time. The first test steps a world with the score systems,
 * the second compares PowerDump with the same formulas written out, and the third builds two
 * systems itself and executes them by hand on expired timeouts.
 */
#include "match/model/components/ball_score_component.h"
#include "match/model/components/pre_no_stroke_input_component.h"
#include "match/model/components/pre_receive_ball_input_component.h"
#include "match/model/input_matcher.h"
#include "match/rules/approved_input.h"
#include "match/rules/input/automatic_input_systems.h"
#include "match/rules/input/power_dump.h"
#include "match/rules/rules_systems.h"
#include "match/simulation/match_world.h"

using namespace match;
using namespace match::testing;

namespace {

AttributesWrapper Server() {
  AttributesWrapper player = AveragePlayer();
  // The test below expects 87, so the fraction is cut off; rounding would give 88.
  player.Physics->ServeAttributes.Accuracy = 87.9f;
  return player;
}

}  // namespace

TEST(BallScore, IsTheServersAccuracyThenTheReceiversChance) {
  MatchWorld world({"BallScoreSystem", "BallScoreOverrideSystem", "BallScoreStringBufferSystem"}, 7,
                   [](SystemRegistry& registry, core::Services&) { RegisterRulesSystems(registry); });
  world.AddPlayer(1, {0, 0, -12}, Server());
  GameEntity& receiver = world.AddPlayer(2, {0, 0, 12});
  GameEntity& ball = world.AddBall(1, {0, 1, -12}, {0, 6, 22});
  ball.AddBallScore(0, 0, 0, 0, 0, 0);
  ball.AddStrokeContact(10, 20, {0, 1, 12}, StrokeType::Forehand, {}, false);
  // A reference, so the expectations below read what the latest step has written.
  const BallScoreComponent& score = ball.ballScore();

  world.Input().AddThrowInput(1, 1);
  world.Step();
  EXPECT_EQ(score.ScoreOriginal, 87);
  EXPECT_EQ(score.Score, 87);

  world.Receive(2);
  world.Step();
  const int32_t received = score.ScoreOriginal;
  EXPECT_NE(received, 87);
  EXPECT_EQ(score.Score, received);

  // After a catch, the catch's score holds. Buffs raise it once, however long the flight lasts.
  receiver.AddBallScoreOverride(2, 70);
  world.Receive(2);
  world.Step();
  // The override replaces Score alone; the original keeps the value from before the catch.
  EXPECT_EQ(score.ScoreOriginal, received);
  EXPECT_EQ(score.Score, 70);
  EXPECT_EQ(score.ScoreSpeed, 17);

  receiver.AddReceiver(1);
  receiver.AddScoreBuff(0.5f);
  ball.ballScore().ScoreOriginal = 50;
  world.Step();
  const int32_t buffed = score.Score;
  EXPECT_GT(buffed, 50);
  // If a step applied the buff to the already buffed score, it would go on climbing here.
  world.Step(3);
  EXPECT_EQ(score.Score, buffed);
}

TEST(BallScore, LowScoresSlowTheReturnDown) {
  const GameplayParameters& parameters = Content()->Parameters;
  const float score = 40, increase = parameters.TimeToLandIncreaseByScore(score),
              penalty = parameters.RelativeNssPenaltyByScore(score);
  // With an increase of 0, several expectations below would hold even if the score had no effect.
  ASSERT_GT(increase, 0);
  const PowerDump dump(parameters, score, 1.2f, 0.6f, 2, 0.5f);
  EXPECT_FLOAT_EQ(dump.AbsoluteWhole, std::min(1.2f + increase, 2.f));
  // The whole variant adds the increase to 1.2 and stops at the limit of 2. The capped ones add to
  // 0.6 but never go below 1.2. The relative penalty is a share of the range 2 - 0.6 = 1.4.
  EXPECT_FLOAT_EQ(dump.AbsoluteCap, std::max(1.2f, 0.6f + increase));
  EXPECT_FLOAT_EQ(dump.RelativeCap, std::max(1.2f, 0.6f + penalty * 1.4f));
  EXPECT_FLOAT_EQ(dump.AbsoluteLinear, (2 + std::min(2.f, 0.6f + increase)) / 2);
  // At 0.5 the linear value lies halfway between 2 and the raised 0.6; at -1 it is 2 and goes no
  // higher.
  EXPECT_FLOAT_EQ(PowerDump(parameters, score, 1.2f, 0.6f, 2, -1).AbsoluteLinear, 2);
  EXPECT_FLOAT_EQ(PowerDump(parameters, score, 1.9f, 0.6f, 1.95f, 1).AbsoluteWhole,
                  std::min(1.9f + increase, 1.95f));
}

TEST(AutomaticInputs, StandInOnceForPlayersOutOfTime) {
  MatchWorld world({});
  world.contexts.game.isGlobalClock(true);
  // The global clock, the player's clock and the received timestamp all differ, so a tick taken
  // from the wrong one shows.
  world.contexts.game.globalClockEntity()->AddClock(210);
  GameEntity& player = world.AddPlayer(1, {0, 0, -12});
  player.ReplaceClock(200);
  player.AddReceivedInputServerTimestamp(205);
  player.AddReceiver(1);

  TimeoutEntity& flight = world.contexts.timeout.CreateEntity();
  flight.AddFlightTimeout(1, 40);
  flight.AddFlightState({0, 1, 12}, {0, 6, -22}, {}, world.config->WorldConstants, 1, 0, 0, {},
                        StrokeType::Forehand, {}, {});
  flight.isStrokable(true);
  flight.isExpired(true);
  flight.AddOwner(2);
  flight.AddStrokeContact(10, 20, {}, StrokeType::Forehand, {}, false);
  TimeoutEntity& receive = world.contexts.timeout.CreateEntity();
  receive.AddReceivePositionTimeout(1, Team::A, 14);
  receive.isExpired(true);

  NoStrokeCreateOnTimeoutSystem noStroke(world.contexts);
  ReceivePositionCreateOnTimeoutSystem receivePosition(world.contexts);
  // The timeouts stay expired in the second pass, which must not create the inputs again.
  for (int i = 0; i < 2; ++i) {
    noStroke.Execute();
    receivePosition.Execute();
  }
  const auto passes = world.contexts.input.GetGroup(InputMatcher::PreNoStrokeInput);
  const auto receives = world.contexts.input.GetGroup(InputMatcher::PreReceiveBallInput);
  ASSERT_EQ(passes.Count(), 1u);
  EXPECT_EQ(passes.Single().preNoStrokeInput().SimulationTick, 205);
  EXPECT_TRUE(passes.Single().isApproved());
  ASSERT_EQ(receives.Count(), 1u);
  EXPECT_EQ(receives.Single().preReceiveBallInput().SimulationTick, 207);
}
