#pragma once

#include "app/studies/study.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"

namespace app {

// Base class of the studies of flights and strokes. Flights are computed as in a match on the same terrain.
class BallStudy : public Study {
 public:
  static constexpr float Radius = 0.034f;  // of the ball, in metres

  explicit BallStudy(std::shared_ptr<const match::GameplayContent> content) : _content(std::move(content)) {}

 protected:
  static core::Vector3 Towards(float speed, float pitch, float yaw);  // returns a velocity; angles in degrees

  void SetGround(const json::Value& fields);
  static float Step();  // seconds between two steps of a match
  const match::RudaraCourtProperties& Court() const { return *_content->Court; }
  const match::ITrajectoryMath& Math() const { return *_config->TrajectoryMath; }

  // Returns the height of the net where a ball that flies from `from` in the direction `way` crosses it.
  float NetHeight(core::Vector3 from, core::Vector3 way) const;
  core::Vector3 Restitution(core::Vector3 from, core::Vector3 velocity) const;
  // Plain flights touch nothing but the ground. Full ones can touch the net, too, which bounces them as in the
  // game, or as `net` says.
  match::BallTrajectory Plain(core::Vector3 from, core::Vector3 velocity, core::Vector3 restitution) const;
  match::NewRudaraBallTrajectory Full(core::Vector3 from, core::Vector3 velocity, core::Vector3 restitution,
                                      match::BallParameters ball = {.radius = Radius},
                                      std::optional<match::LetCollisionParameters> net = {}) const;
  core::Vector3 LaunchTo(core::Vector3 from, core::Vector3 target, float timeToLand) const;

  // Returns how many steps of a match a flight takes until a bounce.
  static int32_t Ticks(const match::IBallTrajectory& flight, int bounce, float ballPower = 1);
  static void Draw(const match::IBallTrajectory& flight, int bounce, core::Color color, float ballPower = 1);

  const std::shared_ptr<const match::GameplayContent> _content;
  std::shared_ptr<match::GameplayConfig> _config;
  std::shared_ptr<match::WorldConstants> _constants;
};

}  // namespace app
