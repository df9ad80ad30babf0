/*
 * Rates a ball by looking up its speed, height, distance and handicap time in tuning curves.
 * ShotScore calls one contribution function for each part and stores the results side by side,
 * without adding them up; Score::Total does that. The functions keep no state, so the result
 * depends only on the arguments.
 */
#include "match/simulation/strokes/ball_score_calculator.h"

#include "match/model/components/score_by_ball_height_weight_component.h"
#include "match/model/components/score_handicap_parameters_component.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/strokes/character_util.h"

namespace match::BallScoreCalculator {

Score ShotScore(const BallScoringCurves& curves, const ScoreVariables& ball,
                const ScoreByBallHeightWeightComponent& heightWeight,
                const ScoreHandicapParametersComponent& handicap) {
  Score score;
  score.Speed = BallSpeedScoreContribution(curves, ball.BallSpeedAtStrokePosition, ball.Accuracy);
  score.Height = BallHeightScoreContribution(curves, ball.BallHeight, ball.BallRelativeHeight, heightWeight);
  score.Distance = BallDistanceScoreContribution(curves, ball.StrokeDistance);
  score.HandicapTime = HandicapTimeScoreContribution(curves, handicap, ball.HandicapTime);
  return score;
}

// For an accurate player, the ball counts as slower.
float BallSpeedScoreContribution(const BallScoringCurves& curves, float ballSpeed, float accuracy) {
  // A speed of 30 with an accuracy of 1.5 is looked up as 20. The accuracy must not be 0.
  return curves.ScoreByBallSpeedCurve.Evaluate(ballSpeed / accuracy);
}

float BallHeightScoreContribution(const BallScoringCurves& curves, float ballHeight, float relativeHeight,
                                  const ScoreByBallHeightWeightComponent& weight) {
  // The weights are used as given and needn't add up to 1. Weights of 0.25 and 0.75 with curve
  // values of 8 and 4 give 2 + 3 = 5.
  return weight.Relative * curves.ScoreByBallRelativeHeightCurve.Evaluate(relativeHeight) +
         weight.Absolute * curves.ScoreByBallAbsoluteHeightCurve.Evaluate(ballHeight);
}

float BallDistanceScoreContribution(const BallScoringCurves& curves, float ballDistance) {
  return curves.ScoreByBallDistanceCurve.Evaluate(ballDistance);
}

float HandicapTimeScoreContribution(const BallScoringCurves& curves,
                                    const ScoreHandicapParametersComponent& handicap, float handicapTime) {
  // The curve is read at the share of MaxPenalizedTime, and its value is scaled by MaxPenalty. A
  // time of 0.5 out of 2 reads the curve at 0.25. Total adds the result, so it lowers the score
  // only if the product is negative.
  return curves.NormalizedScoreByNormalizedHandicapTimeCurve.Evaluate(handicapTime /
                                                                      handicap.MaxPenalizedTime) *
         handicap.MaxPenalty;
}

float MaxReach(const GameplayAttributes& attributes, float handicap) {
  // The handicap is applied on top of the ratio in CharacterUtil: a reach of 1 with a handicap of
  // 0.9 gives 1 * 1.6 * 0.9 = 1.44.
  return CharacterUtil::MaxReach(attributes.Reach()) * handicap;
}

}  // namespace match::BallScoreCalculator
