/*
 * Checks the two steps that turn an incoming ball into a score for the stroke. BallScoreCalculator
 * adds up parts read from curves, which the test replaces with straight lines so that the sums can
 * be done by hand. BallScoreBuffUtil then raises the score according to the receiver's buffs,
 * working through the aiming error that a score stands for. Its test uses the real gameplay
 * content, because the relation between score and error comes from there.
 */
#include <gtest/gtest.h>

#include "configuration/runtime_configuration.h"
#include "match/model/components/score_by_ball_height_weight_component.h"
#include "match/model/components/score_handicap_parameters_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/simulation/config/attributes_wrapper.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/config/gameplay_content.h"
#include "match/simulation/strokes/ball_score_buff_util.h"
#include "match/simulation/strokes/ball_score_calculator.h"

using namespace match;

TEST(BallScoreCalculator, AddsUpWhatTheReceiverMakesOfTheBall) {
  // A straight line through the origin, so a curve returns its input times the slope, up to an
  // input of 100.
  const auto line = [](float slope) { return core::Curve::Linear({{0, 0}, {100, 100 * slope}}); };
  BallScoringCurves curves;
  curves.ScoreByBallSpeedCurve = line(1);
  curves.ScoreByBallRelativeHeightCurve = line(10);
  curves.ScoreByBallAbsoluteHeightCurve = line(100);
  curves.ScoreByBallDistanceCurve = line(2);
  curves.NormalizedScoreByNormalizedHandicapTimeCurve = core::Curve::Linear({{0, -1}, {1, 0}});

  const auto score = BallScoreCalculator::ShotScore(curves,
                                                    {.StrokeDistance = 3,
                                                     .BallSpeedAtStrokePosition = 12,
                                                     .BallHeight = 1,
                                                     .BallRelativeHeight = 0.5f,
                                                     .HandicapTime = 0.5f,
                                                     .Accuracy = 2},
                                                    {.Relative = 1, .Absolute = 0.5f},
                                                    {.MaxPenalizedTime = 2, .MaxPenalty = 40});
  // Speed 12 is halved by the accuracy of 2; the other parts don't depend on accuracy.
  EXPECT_FLOAT_EQ(score.Speed, 6);
  // Relative height gives 0.5 × 10 with weight 1, absolute height 1 × 100 with weight 0.5.
  EXPECT_FLOAT_EQ(score.Height, 5 + 50);
  EXPECT_FLOAT_EQ(score.Distance, 6);
  // The time is 0.5 / 2 = 0.25 of the maximum, where the curve gives −0.75, and −0.75 × 40 = −30.
  // The total is 6 + 55 + 6 − 30 = 37.
  EXPECT_FLOAT_EQ(score.HandicapTime, -30);
  EXPECT_FLOAT_EQ(score.Total(), 37);
}

TEST(BallScoreBuffUtil, BuffsShrinkTheErrorThatAScoreStandsFor) {
  const auto content = GameplayContent::Load("content/gameplay",
                                             std::make_shared<configuration::ReleaseRuntimeConfiguration>());
  // This refers into content, which must therefore stay alive for the whole test.
  const GameplayParameters& parameters = content->Parameters;
  RudaraContexts contexts(1);
  GameEntity& receiver = contexts.game.CreateEntity();
  // Filled with ones so that the 0 expected below proves that Apply writes the breakdown even
  // without buffs.
  BallScoreBuffUtil::Breakdown breakdown{1, 1, 1, 1};
  EXPECT_EQ(BallScoreBuffUtil::Apply(receiver, 60, parameters, breakdown), 60);
  EXPECT_EQ(breakdown.Combined, 0);

  receiver.AddScoreBuff(0.8f);
  receiver.AddCharacterScoreBuff(0.3f);
  const int32_t buffed = BallScoreBuffUtil::Apply(receiver, 60, parameters, breakdown);
  // The first buff is a factor, so 0.8 takes off 0.2; the second is already the part taken off.
  // Together 0.2 + 0.3 = 0.5, which halves the error. The score is a whole number, hence the
  // tolerance.
  EXPECT_FLOAT_EQ(breakdown.Combined, 0.5f);
  EXPECT_NEAR(parameters.RadialErrorByScore(static_cast<float>(buffed)),
              parameters.RadialErrorByScore(60) * 0.5f, 0.02f);

  // This counter replaces the string's buff and uses the overridden score.
  AttributesWrapper wrapper{
      std::make_shared<PhysicsAttributes>(), {}, {}, std::make_shared<CharacterSkillsAttributes>()};
  wrapper.CharacterSkills->Counters.emplace_back(StrokeType::Forehand, 0.3f, 1.f, false, true, false);
  receiver.AddGameplayAttributes(std::make_shared<GameplayAttributes>(wrapper, BallScoringCurves()));
  receiver.AddBallScoreOverride(1, 80);
  // The override has no effect by itself; the base score changes to 80 only with the counter buff
  // below.
  EXPECT_EQ(BallScoreBuffUtil::Compute(receiver, 60).BaseScore, 60);
  receiver.AddCharacterCounterBuff(0.3f, StrokeType::Forehand);
  EXPECT_EQ(BallScoreBuffUtil::Compute(receiver, 60).BaseScore, 80);
  // The counter buff is a factor as well and stands alone: 1 − 0.3 = 0.7, without the 0.2 and 0.3
  // from before. Likewise 0.9 leaves 0.1 below.
  EXPECT_FLOAT_EQ(BallScoreBuffUtil::Compute(receiver, 60).Combined, 0.7f);
  receiver.ReplaceCharacterCounterBuff(0.9f, StrokeType::Backhand);
  EXPECT_FLOAT_EQ(BallScoreBuffUtil::Compute(receiver, 60).Combined, 0.1f);
}
