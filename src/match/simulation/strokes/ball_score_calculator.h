/*
 * Offers the score of a ball both as a whole and in parts. ShotScore fills a Score through the
 * four contribution functions, which can also be called one at a time. The attribute, curve and
 * parameter types are only declared here, so code that uses their members must include their own
 * headers.
 */
#pragma once

#include "match/model/score_variables.h"

namespace match {
class GameplayAttributes;
struct BallScoringCurves;
struct ScoreByBallHeightWeightComponent;
struct ScoreHandicapParametersComponent;
}  // namespace match

// How well a player can return a ball: the higher its score, the smaller the error of the return.
namespace match::BallScoreCalculator {

struct Score {
  float Speed = 0, Distance = 0, Height = 0, HandicapTime = 0;
  // Float addition rounds at each step, so another order of these terms could change the last
  // digits of the total.
  float Total() const { return ((Speed + Height) + Distance) + HandicapTime; }
};

Score ShotScore(const BallScoringCurves& ballScoring, const ScoreVariables& scoreVariables,
                const ScoreByBallHeightWeightComponent& ballHeightWeight,
                const ScoreHandicapParametersComponent& handicapParameters);

float BallSpeedScoreContribution(const BallScoringCurves& ballScoring, float ballSpeed, float accuracy);
float BallHeightScoreContribution(const BallScoringCurves& ballScoring, float ballHeight,
                                  float relativeHeight,
                                  const ScoreByBallHeightWeightComponent& ballHeightWeight);
float BallDistanceScoreContribution(const BallScoringCurves& ballScoring, float ballDistance);
float HandicapTimeScoreContribution(const BallScoringCurves& ballScoring,
                                    const ScoreHandicapParametersComponent& handicapParameters,
                                    float handicapTime);

// The handicap is a factor: 1 leaves the reach unchanged.
float MaxReach(const GameplayAttributes& attributes, float handicap);

}  // namespace match::BallScoreCalculator
