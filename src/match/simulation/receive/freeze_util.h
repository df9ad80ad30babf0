#pragma once

#include "engine/core/vector.h"
#include "match/model/score_variables.h"
#include "match/model/stroke_type.h"

namespace match {
class GameEntity;
class GameplayAttributes;
class ITrajectoryMath;
}  // namespace match

// Computes where a player meets a ball that flies past them.
namespace match::FreezeUtil {

using core::Vector3;

struct Contact {
  int32_t ExtraTicks = 0;  // from the ball's present place to the stroke point
  Vector3 StrokePoint;
  match::StrokeType StrokeType = match::StrokeType::None;
  match::ScoreVariables ScoreVariables;  // all set except HandicapTime
};
// Returns nullopt if the ball is out of reach, or if the player can't meet it properly.
std::optional<Contact> SolveCharacterBallIntersection(const ITrajectoryMath& math, float scaledFixedStep,
                                                      const GameEntity& ball, Vector3 playerPosition,
                                                      const GameplayAttributes& attributes);

// Whether the ball is in a cylinder from the ground to the reach centre with half a sphere on top, on the
// player's half of the court.
bool InsideSemiCapsule(float maxReach, Vector3 ballPosition, Vector3 reachCenter);

// The number of steps until the ball passes a point's z, and the ball's position before the last of them. If
// the ball has passed the point already, or doesn't within 10 steps: 0 and the point itself.
struct SteppedPoint {
  int32_t Ticks = 0;
  Vector3 Position;
};
SteppedPoint FindFixedSteppedStrokePoint(const ITrajectoryMath& math, float scaledFixedStep,
                                         Vector3 approximateStrokePoint, const GameEntity& ball);

// True if the ball is more than a metre past the player.
bool IsEarlyPoint(const GameEntity& ball, const GameEntity& player);

}  // namespace match::FreezeUtil
