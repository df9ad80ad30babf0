#pragma once

#include "engine/core/vector.h"
#include "match/model/stroke_type.h"
#include "match/simulation/strokes/ball_score_calculator.h"

// Which kind of stroke a contact is, and what the character brings to it.
namespace match::StrokeUtil {

using core::Vector2;
using core::Vector3;

// Without its strength, which only the shot's speed gives it.
StrokeType GetStrokeContactStrokeType(bool leftHanded, bool serving, bool underarmServe, bool volley,
                                      float reach, Vector3 reachCenter, Vector3 strokePoint,
                                      Vector3 ballIncomingDirection);
StrokeType GetStrokeDistance(Vector3 strokePoint, Vector3 reachCenter, float reach);  // None at the body
StrokeType GetStrokeHeight(Vector3 strokePoint, float reachCenterHeight);

// Replace the stroke's strength.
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

// Where the line through two points of the ground, as (x, z), crosses the net, at the height that a ball
// needs there.
Vector3 NetTestPosition(Vector2 pointA, Vector2 pointB, float netHeight, float ballRadius);
// Where it leaves the far half: over the baseline at z = yMax, or over a side line.
Vector3 BaselineTestPosition(Vector2 pointA, Vector2 pointB, float yMax, float minX, float maxX);

}  // namespace match::StrokeUtil
