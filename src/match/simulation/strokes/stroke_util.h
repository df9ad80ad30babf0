#pragma once

#include "engine/core/vector.h"
#include "match/model/stroke_type.h"
#include "match/simulation/strokes/ball_score_calculator.h"

// Which type of stroke a contact leads to, and how good the character is at it.
namespace match::StrokeUtil {

using core::Vector2;
using core::Vector3;

// Returns the type without its strength, which depends on the shot's speed.
StrokeType GetStrokeContactStrokeType(bool leftHanded, bool serving, bool underarmServe, bool volley,
                                      float reach, Vector3 reachCenter, Vector3 strokePoint,
                                      Vector3 ballIncomingDirection);
// Returns None if the ball is at the character's body.
StrokeType GetStrokeDistance(Vector3 strokePoint, Vector3 reachCenter, float reach);
StrokeType GetStrokeHeight(Vector3 strokePoint, float reachCenterHeight);

// Both return `current` with another strength: medium, or the one that fits the shot's speed.
StrokeType AddDefaultStrokeTypeStrenght(StrokeType current);
StrokeType AddStrokeTypeStrenght(StrokeType current, float normalizedShotSpeed);

StrokeType GetStrokeStrength(float strokeInitialSpeed, float maxShotSpeed);
inline bool IsWeakStroke(float speed, float max) { return IsWeak(GetStrokeStrength(speed, max)); }
inline bool IsMediumStroke(float speed, float max) { return IsMedium(GetStrokeStrength(speed, max)); }
inline bool IsStrongStroke(float speed, float max) { return IsStrong(GetStrokeStrength(speed, max)); }
inline bool IsSuperStrongStroke(float speed, float max) {
  return IsSuperStrong(GetStrokeStrength(speed, max));
}

float GetAccuracy(StrokeType strokeType, const GameplayAttributes& attributes);
float GetRallyPower(StrokeType strokeType, const GameplayAttributes& strokerAttributes);
float GetMaxPower(const GameplayAttributes& attributes);

BallScoreCalculator::Score GetRallyScore(const ScoreVariables& scoreVariables,
                                         const ScoreByBallHeightWeightComponent& ballHeightWeight,
                                         const ScoreHandicapParametersComponent& handicapParameters,
                                         const GameplayAttributes& receiverAttributes);

// Whether the ball lies in front of the player rather than beside or behind.
bool IsForward(Vector3 receivePosition, Vector3 ballPosition);

// Returns where the line through two points crosses the net, at the height that a ball needs to pass. Points
// are on the ground, as (x, z).
Vector3 NetTestPosition(Vector2 pointA, Vector2 pointB, float netHeight, float ballRadius);
// Returns where the same line leaves the half of the court that ends at z = yMax: over the baseline there, or
// over a sideline.
Vector3 BaselineTestPosition(Vector2 pointA, Vector2 pointB, float yMax, float minX, float maxX);

}  // namespace match::StrokeUtil
