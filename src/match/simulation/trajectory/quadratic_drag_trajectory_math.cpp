/*
 * Computes the flight of a ball whose drag is scaled by its horizontal speed, which allows closed
 * formulas for position and velocity. A launch velocity splits into a Course along the ground and
 * a climb, and Flight turns time into the logarithm that both distance and height use.
 * GetWorldSpaceInitialVelocity and NetCrossTime invert these formulas, while the landing time
 * needs a search. Without horizontal motion the formulas would divide by zero, so position,
 * velocity, launch and landing then come from kVertical.
 */
#include "match/simulation/trajectory/quadratic_drag_trajectory_math.h"

#include "match/simulation/trajectory/linear_drag_trajectory_math.h"

namespace match {
namespace {

using core::Vector3;

const LinearDragTrajectoryMath kVertical;

// The horizontal part of a vector, as length and direction. Uses double, like everything below: for slow
// balls, heights are small differences of large terms.
struct Course {
  double length, x, z;

  explicit Course(Vector3 v) : length(std::sqrt(double(v.x) * v.x + double(v.z) * v.z)) {
    x = length > 0 ? v.x / length : 0;
    z = length > 0 ? v.z / length : 0;
  }
  bool IsNone() const { return length <= core::kShortestDirection; }
  Vector3 At(double along, double height) const {
    return {static_cast<float>(along * x), static_cast<float>(height), static_cast<float>(along * z)};
  }
};

double DragFactor(const WorldConstants& constants) {
  const Vector3 v = constants.TerminalVelocity;
  // Makes drag cancel gravity at terminal speed: gravity −9.8 and speed 28 give 9.8 / 784 =
  // 0.0125. Gravity has to be negative for the factor to be positive.
  return -double(constants.Gravity) / (double(v.x) * v.x + double(v.y) * v.y + double(v.z) * v.z);
}

// The position of a launched ball over time, relative to its start.
class Flight {
 public:
  Flight(double drag, double gravity, double speed, double climb)
      : _rate(drag * speed), _gravity(gravity), _climb(climb), _drag(drag) {}

  double Log(double time) const { return core::Log1p(_rate * time); }
  double Along(double log) const { return log / _drag; }
  double Height(double time, double log) const {
    // Grows without limit as the rate nears zero. With rate 0.001, gravity −9.8, climb 0 and time
    // 1, terms near 4900 leave a height of about −4.898; floats of that size are already 0.0005
    // apart.
    const double lag = _gravity / (2 * _rate);
    return log / _rate * (_climb - lag) + _gravity * time * time / 4 + lag * time;
  }

 private:
  double _rate, _gravity, _climb, _drag;
};

}  // namespace

Vector3 QuadraticDragTrajectoryMath::WorldSpacePositionAtTime(const WorldConstants& constants, Vector3 start,
                                                              Vector3 velocity, float time,
                                                              bool clampOnGround) const {
  const Course course(velocity);
  if (course.IsNone())
    return kVertical.WorldSpacePositionAtTime(constants, start, velocity, time, clampOnGround);
  const Flight flight(DragFactor(constants), constants.Gravity, course.length, velocity.y);
  const double log = flight.Log(time);
  Vector3 position = start + course.At(flight.Along(log), flight.Height(time, log));
  if (clampOnGround && position.y < 0.001f) position.y = 0;
  return position;
}

Vector3 QuadraticDragTrajectoryMath::WorldSpaceVelocityAtTime(const WorldConstants& constants,
                                                              Vector3 velocity, float time) const {
  const Course course(velocity);
  if (course.IsNone()) return kVertical.WorldSpaceVelocityAtTime(constants, velocity, time);
  const double slowdown = 1 + DragFactor(constants) * course.length * time,
               fall = 0.5 * constants.Gravity * time;
  // The vertical part is the derivative of Flight::Height, (climb + g · t + g · rate · t² / 2) /
  // slowdown, with half of the fall split off.
  return course.At(course.length / slowdown, (velocity.y + fall) / slowdown + fall);
}

Vector3 QuadraticDragTrajectoryMath::GetWorldSpaceInitialVelocity(const WorldConstants& constants,
                                                                  Vector3 start, Vector3 target,
                                                                  float timeToLand) const {
  const Course course(target - start);
  if (course.IsNone()) {
    return kVertical.GetWorldSpaceInitialVelocity(constants, start, {start.x, 0, start.z}, timeToLand);
  }
  const double drag = DragFactor(constants), gravity = constants.Gravity, time = timeToLand;
  // Flight::Along must equal the course's length at timeToLand, so the logarithm has to be length
  // · drag, and Expm1 undoes Log1p.
  const double speed = core::Expm1(course.length * drag) / (drag * time), rate = drag * speed;
  const double lag = gravity / (2 * rate), log = course.length * drag;
  // Flight::Height solved for the climb that brings the ball from start.y down to 0; the target's
  // own height isn't used.
  const double climb = lag + (-gravity * time * time / 4 - start.y - lag * time) / (log / rate);
  return course.At(speed, climb);
}

float QuadraticDragTrajectoryMath::NetCrossTime(const WorldConstants& constants, Vector3 start,
                                                Vector3 velocity) const {
  const Course course(velocity);
  // The way along the course until z is 0, negative if the ball moves away from the net. From z =
  // −10 with course.z = 0.8 it is 12.5; with drag 0.01 and speed 20, the time is then 0.133 / 0.2,
  // about 0.67.
  const double drag = DragFactor(constants), way = -start.z / (course.IsNone() ? 0 : course.z);
  return static_cast<float>(core::Expm1(drag * way) / (course.length * drag));
}

bool QuadraticDragTrajectoryMath::ShotClearsNetWorldSpace(const WorldConstants& constants, Vector3 start,
                                                          float netTime, float netHeight,
                                                          Vector3 velocity) const {
  return netHeight < WorldSpacePositionAtTime(constants, start, velocity, netTime, true).y;
}

float QuadraticDragTrajectoryMath::GetTimeToReachTheGround(const WorldConstants& constants, Vector3 start,
                                                           Vector3 velocity, float maxTimeToLand) const {
  const Course course(velocity);
  if (course.IsNone()) {
    return BisectTime(maxTimeToLand, [&](float time) {
      // Unclamped, because clamping would turn heights below 0.001 into 0 and end the search
      // early.
      return kVertical.WorldSpacePositionAtTime(constants, start, velocity, time, false).y > 0;
    });
  }
  const Flight flight(DragFactor(constants), constants.Gravity, course.length, velocity.y);
  // Height mixes a logarithm with time², so it can't be solved like the linear model's quadratic
  // equation. The condition holds while the ball is above the ground.
  return BisectTime(maxTimeToLand,
                    [&](float time) { return start.y + flight.Height(time, flight.Log(time)) > 0; });
}

ShotData QuadraticDragTrajectoryMath::GivenInitialVelocitySetupShotData(const WorldConstants& constants,
                                                                        Vector3 start, Vector3 velocity,
                                                                        float maxTimeToLand) const {
  const float timeToLand = GetTimeToReachTheGround(constants, start, velocity, maxTimeToLand);
  // The search may leave a tiny height at timeToLand, which the clamp sets to 0.
  return {timeToLand, WorldSpacePositionAtTime(constants, start, velocity, timeToLand, true)};
}

}  // namespace match
