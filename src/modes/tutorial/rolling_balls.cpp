/*
 * Keeps at most 15 copies of balls, oldest first, that roll on by physics while the real ball is
 * used again. A copy takes over position and velocity from the real ball's flight once, in Follow,
 * and is independent from then on. Each consists of an entity and two scene objects, which are
 * destroyed together when it has to make room.
 */
#include "modes/tutorial/rolling_balls.h"

#include "engine/core/scene_object.h"
#include "match/model/components/ball_physics_component.h"
#include "match/model/components/ball_visual_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/warped_parametric_time_component.h"
#include "match/model/game_context.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "presentation/ball/ball_physics.h"
#include "presentation/ball/ball_visual.h"
#include "presentation/ball/ball_warp_systems.h"
#include "presentation/gameplay_assets_factory.h"

namespace modes {

RollingBalls::~RollingBalls() {
  // Destroys just the scene objects; the entities are left to the game context.
  for (const Rolling& ball : _balls)
    for (const auto& object : {ball.Visual, ball.Physics})
      if (object) object->Destroy();
}

void RollingBalls::Rolling::Destroy() const {
  Entity->Destroy();
  for (const auto& object : {Visual, Physics})
    if (object) object->Destroy();
}

void RollingBalls::Follow(const match::GameEntity& ball) {
  constexpr size_t most = 15;
  if (!ball.hasBallVisual() || !ball.hasFlightState()) return;
  // The sixteenth ball pushes out the first.
  if (_balls.size() == most) {
    _balls.front().Destroy();
    _balls.pop_front();
  }
  const presentation::GameplayAssetsFactory assets;
  core::SceneObject &visual = assets.CreateBallVisual(), &physics = assets.CreateBallPhysics();
  const core::Vector3 position = presentation::PositionAtStep(ball);
  const match::NewRudaraBallTrajectory& flight = ball.flightState().Trajectory();
  const float now = ball.warpedParametricTime().NextFrameParametricTime, bounce = flight.TimeTillNthBounce(1);
  // Before the bounce the velocity at `now` is used as it is. From the bounce on it is read at
  // least 0.01 later than the bounce, so the copy starts with the velocity of leaving the ground:
  // with the bounce at 1.2 and `now` at 1.2, it is read at 1.21.
  physics.Get<presentation::BallPhysics>()->EnablePhysics(
      position, flight.VelocityAtTime(now < bounce ? now : std::max(now, bounce + 0.01f)));

  match::GameEntity& rolling = _game.CreateEntity();
  rolling.AddBallVisual(visual.Get<presentation::BallVisual>(), position);
  rolling.AddBallPhysics(physics.Get<presentation::BallPhysics>());
  rolling.isPhysics(true);
  _balls.push_back({&rolling, &visual, &physics});
}

}  // namespace modes
