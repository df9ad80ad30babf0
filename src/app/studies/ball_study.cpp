/*
 * Turns launch data into ball flights and measures them in match steps, using a match
 * configuration built for one terrain. SetGround has to run first, because it fills the _config
 * and _constants that the flight, launch and net height methods rely on. A velocity from Towards
 * or LaunchTo can go through Restitution, and both then feed Plain or Full, whose flight Ticks and
 * Draw take.
 */
#include "app/studies/ball_study.h"

#include "engine/core/fields.h"
#include "engine/core/quaternion.h"
#include "match/simulation/config/gameplay_remote_config.h"

namespace app {

using core::Quaternion;
using core::Vector3;

// The pitch is applied first, so the yaw turns the already tilted vector about the vertical and
// leaves its climb unchanged.
Vector3 BallStudy::Towards(float speed, float pitch, float yaw) {
  return Quaternion::AngleAxis(yaw, Vector3::Up) *
         (Quaternion::AngleAxis(pitch, Vector3::Right) * Vector3{0, 0, speed});
}

void BallStudy::SetGround(const json::Value& fields) {
  const auto terrain = json::Read<match::TerrainType>(fields.At("view").At("terrain"));
  _config = std::make_shared<match::GameplayConfig>(_content, match::GameplayRemoteConfig(), terrain,
                                                    match::IntermissionParameters::Standard(Step()));
  _constants = _config->WorldConstants;
}

float BallStudy::Step() { return match::GameplayRemoteConfig().FixedDeltaTime; }

// Dropping way.y makes the crossing point depend on the heading alone, however steeply the ball
// rises.
float BallStudy::NetHeight(Vector3 from, Vector3 way) const {
  return Court().GetNetHeight(Math().GetXAxisIntersectionX(Vector3{way.x, 0, way.z}.Normalized(), from));
}

// The terrain picks the restitution from the vertical speed at the first landing. Vector3::One is
// a placeholder here, since a bounce factor can't alter the flight before that landing.
Vector3 BallStudy::Restitution(Vector3 from, Vector3 velocity) const {
  const match::BallTrajectory flight(from, velocity, Vector3::One, _constants, _config->TrajectoryMath);
  return _config->Terrain->GetRestitution(flight.SegmentAfterBounce(0)->VelocityJustBeforeLanding().y);
}

match::BallTrajectory BallStudy::Plain(Vector3 from, Vector3 velocity, Vector3 restitution) const {
  return {from, velocity, restitution, _constants, _config->TrajectoryMath};
}

match::NewRudaraBallTrajectory BallStudy::Full(Vector3 from, Vector3 velocity, Vector3 restitution,
                                               match::BallParameters ball,
                                               std::optional<match::LetCollisionParameters> net) const {
  return {NetHeight(from, velocity),
          from,
          velocity,
          restitution,
          ball,
          net.value_or(match::LetCollisionParameters{_content->Parameters.LetRestitution(),
                                                     _content->Parameters.LetFriction()}),
          _constants,
          _config->TrajectoryMath,
          Court().GetVisibleNetBounds()};
}

Vector3 BallStudy::LaunchTo(Vector3 from, Vector3 target, float timeToLand) const {
  return Math().GetWorldSpaceInitialVelocity(*_constants, from, target, timeToLand);
}

// A higher ballPower means fewer steps: a 1 s flight with a step of 0.02 s and power 2 gives 1 /
// 0.02 / 2 = 25. The clamp comes before the rounding, so even an endless flight fits the integer
// and yields 1000.
int32_t BallStudy::Ticks(const match::IBallTrajectory& flight, int bounce, float ballPower) {
  return int32_t(std::lrint(std::clamp(flight.TimeTillNthBounce(bounce) / Step() / ballPower, 0.f, 1000.f)));
}

// Samples twice per match step while covering the same time: in the example of Ticks, 50 samples
// of 0.02 s make up the 1 s.
void BallStudy::Draw(const match::IBallTrajectory& flight, int bounce, core::Color color, float ballPower) {
  DrawFlight(flight, 2 * Ticks(flight, bounce, ballPower), Step() * ballPower / 2, color);
}

}  // namespace app
