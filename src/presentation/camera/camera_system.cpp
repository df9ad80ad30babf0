/*
 * Steers the match camera by the state of the players, the ball and the rules. One system picks
 * the view and moves two points, the one looked at and the one followed, a share of their way on
 * each execution. The other passes on the side of the serve, worked out from the score. Both go by
 * the player who has the camera anchor, and both write to the camera alone.
 */
#include "engine/core/approach.h"
#include "engine/core/transform.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/gameplay_camera_component.h"
#include "match/model/components/movement_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/root_transform_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/score_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/components/team_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/camera/i_gameplay_camera.h"

namespace presentation {

namespace {

using core::Vector3;
using match::GameEntity;
using match::GameStateEntity;
using G = match::GameMatcher;
using S = match::GameStateMatcher;

// Returns where the player is heading for the ball, or where they are if there is none to meet.
Vector3 FollowTarget(const GameEntity& player, const GameEntity& ball) {
  // A receiver goes to meet the ball, so a known contact point comes first and the target of their
  // movement second. A receiver with neither reaches the last line and is followed where they
  // stand.
  if (player.hasReceiver()) {
    if (ball.hasStrokeContact()) return ball.strokeContact().StrokePoint;
    if (player.hasMovement()) return player.movement().TargetPosition;
  } else if (player.hasStroking() && !player.isStroked() && ball.hasStrokeContact()) {
    // Once the stroke is made, isStroked() closes this branch and the camera goes back to the
    // player's own position.
    return ball.strokeContact().StrokePoint;
  }
  return player.rootTransform().Transform->Position();
}

// Chooses between the serving and the rally view, and lets the camera go along with the player.
class CameraSystem : public ecs::IExecuteSystem {
 public:
  CameraSystem(match::Contexts& contexts, std::shared_ptr<const match::GameplayConfig> config)
      : _contexts(contexts),
        _config(std::move(config)),
        _cameras(contexts.game.GetGroup(G::GameplayCamera)),
        _anchors(contexts.game.GetGroup(G::AllOf(G::Player, G::CameraAnchor, G::RootTransform, G::Position))),
        _balls(contexts.game.GetGroup(G::Ball)),
        _rules(contexts.gameState.GetGroup(S::Rules)) {}

  void Execute() override {
    // Single() below counts on rules being there.
    if (_rules.IsEmpty()) return;
    // A configured speed is measured against 60 and clamped: 30 becomes 0.5, and 90 becomes 1. The
    // time of the frame goes in after that, so that the share suits the length of the step.
    const auto share = [seconds = _contexts.time.FrameStep](float speed) {
      return core::ShareOfWay(core::Clamp01(speed / 60), seconds);
    };
    const float lookShare = share(_config->CameraParameters.LookLerpSpeed);
    const float followShare = share(_config->CameraParameters.FollowLerpSpeed);
    for (GameEntity& cameraEntity : _cameras) {
      auto& camera = cameraEntity.gameplayCamera();
      // Without a ball or an anchored player the body doesn't run, and the camera keeps its mode
      // and points.
      for (GameEntity& ball : _balls) {
        for (GameEntity& player : _anchors) {
          // A locked camera keeps its mode, but its points below still move.
          if (!cameraEntity.isCameraLockMode())
            camera.SetMode(player.hasServer() ? match::CameraMode::ServingCamera
                                              : match::CameraMode::RallyCamera);
          const Vector3 t = _rules.Single().rules().Rules->GetOpposingTPosition(player.position().Position);
          camera.SetLookAt(Lerp(camera.LookAt(), t, lookShare));
          const Vector3 target = FollowTarget(player, ball);
          // The height is set to 0, so that a high contact point doesn't lift the camera. Each
          // step starts from the point reached so far, which eases the motion.
          const Vector3 follow = Lerp(camera.Follow(), {target.x, 0, target.z}, followShare);
          // A value that isn't finite would be read back as the start of the next step and spoil
          // that too, so the last good point stays instead.
          if (IsFinite(follow)) camera.SetFollow(follow);
        }
      }
    }
  }

 private:
  match::Contexts& _contexts;
  const std::shared_ptr<const match::GameplayConfig> _config;
  const ecs::Group<match::GameEntity> _cameras, _anchors, _balls;
  const ecs::Group<match::GameStateEntity> _rules;
};

// Shows the side of the court that is served from.
class CameraServingSideSystem : public ecs::IExecuteSystem {
 public:
  explicit CameraServingSideSystem(match::Contexts& contexts)
      : _cameras(contexts.game.GetGroup(G::GameplayCamera)),
        _anchors(contexts.game.GetGroup(G::AllOf(G::CameraAnchor, G::RootTransform, G::Team))),
        _scores(contexts.gameState.GetGroup(S::AllOf(S::Rules, S::Score))) {}

  void Execute() override {
    for (GameEntity& camera : _cameras)
      for (GameEntity& player : _anchors)
        for (GameStateEntity& state : _scores) {
          const match::Rules& rules = *state.rules().Rules;
          // Sent on each execution without a check for changes, so a new score or a new anchor
          // needs no event to take effect.
          camera.gameplayCamera().Interface->SetServingInterestPoints(
              rules.GetServeSide(state.score().ScoreTeamA, state.score().ScoreTeamB),
              rules.GetHalfCourtSide(player.team().Team));
        }
  }

 private:
  const ecs::Group<match::GameEntity> _cameras, _anchors;
  const ecs::Group<match::GameStateEntity> _scores;
};

}  // namespace

void RegisterCameraSystem(match::SystemRegistry& registry) {
  match::AddSystems<CameraSystem, CameraServingSideSystem>(registry);
}

}  // namespace presentation
