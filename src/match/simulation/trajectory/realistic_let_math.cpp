#include "match/simulation/trajectory/realistic_let_math.h"

namespace match {
namespace {

using core::Vector3;

constexpr int kMaxCasts = 101;
constexpr float kCastDistance = 5;

// The ball may already overlap the net when its centre reaches the plane. So go back along the flight until a
// cast meets the net from the side that the ball comes from.
NetHit FindCollision(float radius, const BallTrajectory& flight, float time) {
  const WorldConstants& constants = flight.Constants();
  for (int i = 0; constants.Net && i < kMaxCasts; ++i, time -= constants.FixedStep) {
    const BallMotion ball = flight.PositionAndVelocityAtTime(time);
    const Vector3 direction = ball.velocity.Normalized();
    if (const auto hit = constants.Net->SphereCast(ball.position, radius, direction, kCastDistance))
      return *hit;
    if (time <= 0) break;  // earlier times would repeat this cast
  }
  return {};
}

}  // namespace

RealisticLetMath::RealisticLetMath(float netHeight, BallParameters ball, LetCollisionParameters collision,
                                   const BallTrajectory& flight, float crossNetTime)
    : _ball(ball),
      _collision(collision),
      _incoming(flight.VelocityAtTime(crossNetTime)),
      _hit(FindCollision(ball.radius, flight, crossNetTime)) {
  const float height = flight.PositionAtTime(crossNetTime).y;
  _willLet = height > netHeight && height - ball.radius < netHeight;
}

Vector3 RealisticLetMath::Tangent(Vector3 incoming, Vector3 normal) {
  const float into = Dot(incoming, normal);
  if (into == 0) return {};
  const Vector3 along = incoming - normal * into;
  const float length = along.Magnitude();
  return length > 0 ? along / length : Vector3{};  // none for a ball that hits the net squarely
}

Vector3 RealisticLetMath::ReactiveImpulse(Vector3 incoming, Vector3 normal) const {
  return normal * (_ball.mass * -((_collision.restitution + 1) * Dot(incoming, normal)));
}

Vector3 RealisticLetMath::ReactiveFrictionImpulse(Vector3 tangent, Vector3 reactiveImpulse) const {
  return tangent * -(_collision.friction * reactiveImpulse.Magnitude());
}

Vector3 RealisticLetMath::GetReactiveVelocityComponent() const {
  return ReactiveVelocity(ReactiveImpulse(_incoming, _hit.normal));
}

Vector3 RealisticLetMath::GetReactiveFrictionVelocityComponent() const {
  return ReactiveFrictionVelocity(
      ReactiveFrictionImpulse(GetTangentVector(), ReactiveImpulse(_incoming, _hit.normal)));
}

Vector3 RealisticLetMath::GetLetLaunchVelocity() const {
  const Vector3 tangent = GetTangentVector();
  const Vector3 velocity =
      GetReactiveFrictionVelocityComponent() + (_incoming + GetReactiveVelocityComponent());
  // Friction may stop the ball along the net but never send it back.
  const bool reversed = Dot(tangent * Dot(_incoming, tangent), velocity) < 0;
  return reversed ? velocity - tangent * Dot(tangent, velocity) : velocity;
}

}  // namespace match
