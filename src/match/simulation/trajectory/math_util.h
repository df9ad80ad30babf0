#pragma once

#include "engine/core/ray.h"

namespace match {
class NewRudaraBallTrajectory;
}

// Lines and planes in space, and the path of a ball through a player's reach.
namespace match::MathUtil {

using core::Vector2;
using core::Vector3;

// The line a·x + b·y + c = 0 on the ground.
struct GroundLine {
  float a = 0, b = 0, c = 0;
};
GroundLine DefineSecant(Vector2 position, Vector2 velocity);

struct Secant {
  Vector2 higher, lower;  // by y
  float length = 0;
};
std::optional<Secant> LineCircleIntersection(const GroundLine& line, float radius);

// Where a ball enters and leaves the circle of a player's reach around the origin.
struct ReachCrossing {
  Vector2 incomingIntersectionPoint, medianPoint, outgoingIntersectionPoint;
};
// playerCourtSide is −1 if the ball moves towards −z, otherwise 1. If the ball misses the circle, logs an
// error and returns nullopt.
std::optional<ReachCrossing> GetIntersectionMedianPoint(float playerCourtSide, Vector2 relativePosition,
                                                        Vector2 relativeVelocity, float maxReach);

Vector3 ClosestPointBetweenPointAndRay(const core::Ray& ray, Vector3 point);  // also behind the ray's origin
Vector3 ProjectPointLine(Vector3 point, Vector3 lineStart, Vector3 lineEnd);
float DistancePointLine(Vector3 point, Vector3 lineStart, Vector3 lineEnd);

std::optional<Vector3> LineLineIntersection(Vector3 linePoint1, Vector3 lineVector1, Vector3 linePoint2,
                                            Vector3 lineVector2);
// Returns the line in which two planes meet, or nullopt if they are parallel. Its direction isn't normalised.
std::optional<core::Ray> PlanePlaneIntersection(Vector3 plane1Normal, Vector3 plane1Position,
                                                Vector3 plane2Normal, Vector3 plane2Position);

// Returns the time of the flight at which the ball is closest to the opponent. Assumes that the ball keeps
// the direction that it has at `parametricTime`.
float TimeToOpponentStrike(const NewRudaraBallTrajectory& trajectory, float parametricTime,
                           Vector3 opponentPosition);

// 1 gives min, 0 gives max.
constexpr float TransformFloatToRange(float value, float min, float max) {
  return value * min + (1 - value) * max;
}

}  // namespace match::MathUtil
