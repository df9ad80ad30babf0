/*
 * Solves small problems with lines, circles and planes, mostly by projection.
 * GetIntersectionMedianPoint chains DefineSecant and LineCircleIntersection to cut a ball's path
 * with the circle of reach. TimeToOpponentStrike projects the opponent onto the ball's straight
 * course and lets the trajectory search for the time at that depth.
 */
#include "match/simulation/trajectory/math_util.h"

#include "engine/core/log.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"

namespace match::MathUtil {
namespace {

constexpr float kShortest = 0.000001f;

}  // namespace

GroundLine DefineSecant(Vector2 position, Vector2 velocity) {
  // Also gives a ball without velocity a valid line, x = position.x, where the general form would
  // leave a and b zero.
  if (core::Approximately(velocity.x, 0)) return {1, 0, -position.x};
  return {velocity.y, -velocity.x,
          -(position.x * (position.y + velocity.y) - position.y * (position.x + velocity.x))};
}

std::optional<Secant> LineCircleIntersection(const GroundLine& line, float radius) {
  // The point of the line nearest to the centre, and from there half the secant both ways.
  const float square = line.a * line.a + line.b * line.b;
  const float left = radius * radius - line.c * line.c / square;
  // Rejects tangents too, and the NaN that comes from a line whose a, b and c are zero.
  if (!(left > 0)) return std::nullopt;
  const Vector2 foot = Vector2{line.a, line.b} * (-line.c / square);
  // The sign keeps up.y from being negative, so foot + up is the higher point. For the line x = 3,
  // or {1, 0, −3}, and radius 5, foot is (3, 0) and up is (0, 4): the points are (3, 4) and (3,
  // −4), the length 8.
  const Vector2 up =
      Vector2{-line.b, line.a} * (line.a < 0 ? -1.f : 1.f) / std::sqrt(square) * std::sqrt(left);
  return Secant{foot + up, foot - up, 2 * std::sqrt(left)};
}

std::optional<ReachCrossing> GetIntersectionMedianPoint(float side, Vector2 position, Vector2 velocity,
                                                        float maxReach) {
  const auto secant = LineCircleIntersection(DefineSecant(position, velocity), maxReach);
  if (!secant) {
    logging::Error("Should never get here");
    return std::nullopt;
  }
  const Vector2 middle = (secant->higher + secant->lower) / 2;
  // y holds the world's z here, so a ball that moves towards +z enters at the lower point.
  return side >= 0 ? ReachCrossing{secant->lower, middle, secant->higher}
                   : ReachCrossing{secant->higher, middle, secant->lower};
}

Vector3 ClosestPointBetweenPointAndRay(const core::Ray& ray, Vector3 point) {
  const float length = ray.direction.Magnitude();
  const Vector3 direction = length > kShortest ? ray.direction / length : ray.direction;
  return ray.origin + direction * Dot(point - ray.origin, direction);
}

Vector3 ProjectPointLine(Vector3 point, Vector3 lineStart, Vector3 lineEnd) {
  Vector3 direction = lineEnd - lineStart;
  const float length = direction.Magnitude();
  if (length > kShortest) direction /= length;
  return lineStart + direction * core::Clamp(Dot(point - lineStart, direction), 0, length);
}

float DistancePointLine(Vector3 point, Vector3 lineStart, Vector3 lineEnd) {
  return core::Distance(ProjectPointLine(point, lineStart, lineEnd), point);
}

std::optional<Vector3> LineLineIntersection(Vector3 point1, Vector3 vector1, Vector3 point2,
                                            Vector3 vector2) {
  const Vector3 between = point2 - point1, normal = Cross(vector1, vector2);
  const float square = normal.SqrMagnitude();
  // The first test demands that both lines lie in one plane, the second that they aren't parallel.
  // Both products grow with the vectors' lengths, so the limits depend on scale.
  if (!(std::abs(Dot(between, normal)) < 0.0001f) || !(square > 0.0001f)) return std::nullopt;
  return point1 + vector1 * (Dot(Cross(between, vector2), normal) / square);
}

std::optional<core::Ray> PlanePlaneIntersection(Vector3 normal1, Vector3 position1, Vector3 normal2,
                                                Vector3 position2) {
  const Vector3 direction = Cross(normal1, normal2), across = Cross(normal2, direction);
  const float approach = Dot(normal1, across);
  // For unit normals, approach is the squared sine of the angle between the planes, so planes
  // within about 4.4 degrees count as parallel.
  if (!(std::abs(approach) > 0.006f)) return std::nullopt;
  return core::Ray{position2 + across * (Dot(normal1, position1 - position2) / approach), direction};
}

float TimeToOpponentStrike(const NewRudaraBallTrajectory& trajectory, float parametricTime,
                           Vector3 opponent) {
  const BallMotion ball = trajectory.PositionAndVelocityAtTime(parametricTime);
  const Vector2 course = Vector2{ball.velocity.x, ball.velocity.z}.Normalized();
  const Vector3 nearest = ClosestPointBetweenPointAndRay(
      {{ball.position.x, ball.position.z, 0}, {course.x, course.y, 0}}, {opponent.x, opponent.z, 0});
  // nearest.y holds the world's z, the only coordinate that TimeAtPosition compares. The search
  // covers the first 4 seconds of the flight.
  return trajectory.TimeAtPosition({nearest.x, 1, nearest.y}, 0, 4, 0.01f, 16);
}

}  // namespace match::MathUtil
