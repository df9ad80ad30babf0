/*
 * Makes the match camera track the ball from a stroke until the ball crosses the court's limit or
 * an intermission begins, then eases it back. The first system starts and ends the tracking
 * through the camera's interface and keeps the phase in RelaxingTracking. When tracking ends, it
 * gives the camera entity a timer and a duration. The second system turns these two into a
 * progress from 0 to 1 and drops the duration once the timer is gone.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/ball_visual_component.h"
#include "match/model/components/court_properties_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/gameplay_camera_component.h"
#include "match/model/components/timer_component.h"
#include "match/model/components/timer_duration_component.h"
#include "match/model/components/warped_parametric_time_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "presentation/ball/ball_visual.h"
#include "presentation/camera/i_gameplay_camera.h"

namespace presentation {

namespace {

using match::GameEntity;
using match::GameStateEntity;
using G = match::GameMatcher;
using S = match::GameStateMatcher;
// How long the camera takes to return after tracking.
constexpr float kRelaxingSeconds = 0.5f;

// Keeps the ball in the picture after each stroke, until it leaves the court or the point is over.
class CameraFrameBallSystem : public ecs::IExecuteSystem {
 public:
  explicit CameraFrameBallSystem(match::Contexts& contexts)
      : _contexts(contexts),
        _balls(contexts.game.GetGroup(G::AllOf(G::Ball, G::BallVisual, G::WarpedParametricTime))),
        _cameras(contexts.game.GetGroup(G::GameplayCamera)),
        _courts(contexts.gameState.GetGroup(S::CourtProperties)),
        _intermissions(contexts.gameState.GetGroup(S::Intermission)) {}

  void Execute() override {
    for (GameEntity& ball : _balls) {
      for (GameEntity& entity : _cameras) {
        auto& camera = entity.gameplayCamera();
        // A stroke comes first, even during an intermission; in that case the relaxing starts in a
        // later run.
        if (ball.hasStrokeCollision()) {
          camera.Interface->StartTracking(ball.ballVisual().Visual->GetTransform());
          // Opens the way for the next Relax, which sets the flag so that the return starts once
          // for each tracking.
          camera.RelaxingTracking = false;
        } else if (!camera.RelaxingTracking && (!_intermissions.IsEmpty() || HasLeftCourt(ball))) {
          Relax(entity);
        }
      }
    }
  }

 private:
  // True just in the step in which the ball crosses the limit outwards, seen from above. If the
  // limit ends at z = 12, going from 11.9 to 12.2 counts, but from 12.2 to 12.5 doesn't. So a ball
  // struck from behind the court isn't dropped at once.
  bool HasLeftCourt(const GameEntity& ball) const {
    if (!ball.hasFlightState()) return false;
    const auto& trajectory = ball.flightState().Trajectory();
    const auto& time = ball.warpedParametricTime();
    // Asks the trajectory for both moments, so no earlier position has to be stored.
    const auto groundAt = [&](float t) {
      const core::Vector3 position = trajectory.PositionAtTime(t);
      return core::Vector2{position.x, position.z};
    };
    for (GameStateEntity& court : _courts) {
      const core::Rect& limit = court.courtProperties().CourtLimit;
      if (limit.Contains(groundAt(time.LastFrameParametricTime)) &&
          !limit.Contains(groundAt(time.ParametricTime)))
        return true;
    }
    return false;
  }

  void Relax(GameEntity& entity) const {
    auto& camera = entity.gameplayCamera();
    camera.RelaxingTracking = true;
    camera.Interface->StartRelaxing();
    // The timer holds what is left and the duration the whole; CameraRelaxSystem needs both to
    // work out the progress.
    entity.ReplaceTimer(kRelaxingSeconds);
    entity.ReplaceTimerDuration(core::SecondsToTicks(kRelaxingSeconds, _contexts.time.FixedStep),
                                kRelaxingSeconds);
  }

  // Kept by reference, since Relax reads the fixed step from it, so the contexts must outlive this
  // system.
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _balls, _cameras;
  const ecs::Group<match::GameStateEntity> _courts, _intermissions;
};

// Lets the camera return smoothly, frame by frame, once it no longer follows the ball.
class CameraRelaxSystem : public ecs::IExecuteSystem {
 public:
  explicit CameraRelaxSystem(match::Contexts& contexts)
      : _cameras(contexts.game.GetGroup(G::AllOf(G::GameplayCamera, G::TimerDuration))) {}

  void Execute() override {
    for (GameEntity& entity : _cameras) {
      // A missing timer means that the time is up. With 0.5 in all and 0.2 left the progress is
      // 0.6, and without a timer it is exactly 1.
      const float all = entity.timerDuration().Time, left = entity.hasTimer() ? entity.timer().Time : 0;
      entity.gameplayCamera().Interface->SetRelaxingNormalizedTime((all - left) / all);
      // Comes after the last progress of 1 has been sent. Without the duration the entity no
      // longer matches this group, so the camera hears no more until the next Relax.
      if (!entity.hasTimer()) entity.RemoveTimerDuration();
    }
  }

 private:
  const ecs::Group<match::GameEntity> _cameras;
};

}  // namespace

void RegisterCameraFrameBallSystem(match::SystemRegistry& registry) {
  match::AddSystems<CameraFrameBallSystem, CameraRelaxSystem>(registry);
}

}  // namespace presentation
