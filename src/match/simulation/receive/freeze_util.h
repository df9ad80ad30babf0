#pragma once

#include "engine/core/vector.h"
#include "match/model/score_variables.h"
#include "match/model/stroke_type.h"

namespace match {
class GameEntity;
class GameplayAttributes;
class ITrajectoryMath;
}  // namespace match

// Where a player who stands somewhere meets a ball on its way past him.
namespace match::FreezeUtil {

using core::Vector3;

struct Contact {
  int32_t ExtraTicks = 0;  // from the ball's present place to the stroke point
  Vector3 StrokePoint;
  match::StrokeType StrokeType = match::StrokeType::None;
  match::ScoreVariables ScoreVariables;  // all but the handicap time
};
// None while the ball is out of reach, and when it will never be met properly.
std::optional<Contact> SolveCharacterBallIntersection(const ITrajectoryMath& math, float scaledFixedStep,
                                                      const GameEntity& ball, Vector3 playerPosition,
                                                      const GameplayAttributes& attributes);

// A cylinder from the ground to the reach centre with half a sphere on top, on the player's half of the
// court.
bool InsideSemiCapsule(float maxReach, Vector3 ballPosition, Vector3 reachCenter);

// How many steps the ball takes until the next one would pass the depth of a point, the last one included,
// and where it is before that one. No steps and the point itself when the ball is past it or far away.
struct SteppedPoint {
  int32_t Ticks = 0;
  Vector3 Position;
};
SteppedPoint FindFixedSteppedStrokePoint(const ITrajectoryMath& math, float scaledFixedStep,
                                         Vector3 approximateStrokePoint, const GameEntity& ball);

// The ball is past the player.
bool IsEarlyPoint(const GameEntity& ball, const GameEntity& player);

}  // namespace match::FreezeUtil
