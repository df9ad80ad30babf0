/*
 * Cuts the gameplay camera to a player's place when a rally starts or a serve is repeated. The
 * first system turns score and rules into a request entity with two positions and a camera mode.
 * The second reacts to the added component, hands the values to the cameras and flags the request
 * for destruction. That entity is the sole link between the two.
 */
#include "match/ecs/group.h"
#include "match/ecs/reactive_system.h"
#include "match/model/components/gameplay_camera_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/score_component.h"
#include "match/model/components/start_rally_component.h"
#include "match/model/components/team_component.h"
#include "match/model/components/teleport_camera_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_entity.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/camera/i_gameplay_camera.h"

namespace presentation {

namespace {

using match::GameEntity;
using match::GameStateEntity;
using G = match::GameMatcher;
using S = match::GameStateMatcher;

// Asks for the camera to cut to where the next point is served.
class ServeTeleportCameraSystem : public ecs::IExecuteSystem {
 public:
  explicit ServeTeleportCameraSystem(match::Contexts& contexts)
      : _contexts(contexts),
        _serves(
            contexts.gameState.GetGroup(S::AllOf(S::Score, S::Rules).AndAnyOf(S::StartRally, S::RetryServe))),
        _anchors(contexts.game.GetGroup(G::AllOf(G::Player, G::Position, G::Team, G::CameraAnchor))),
        _requests(contexts.game.GetGroup(G::TeleportCamera)) {}

  // Needs a state with score, rules and either a starting rally or a repeated serve; without one,
  // nothing is asked for.
  void Execute() override {
    for (GameStateEntity& state : _serves) {
      const match::Rules& rules = *state.rules().Rules;
      const int32_t a = state.score().ScoreTeamA, b = state.score().ScoreTeamB;
      for (GameEntity& player : _anchors) {
        // Tested before each player, so the request made for one anchor ends the work at the next,
        // and a pending request holds back a new one.
        if (!_requests.IsEmpty()) return;
        const match::Team team = player.team().Team;
        // A starting rally names its server by id: with ServerId 2, the player with Id 2 gets the
        // serving camera, another player the rally camera. Without a starting rally, the player's
        // own server flag decides.
        const bool serves =
            state.hasStartRally() ? state.startRally().ServerId == player.player().Id : player.hasServer();
        _contexts.game.CreateEntity().AddTeleportCamera(
            serves ? rules.GetServerPosition(a, b, team) : rules.GetServeReceiverPosition(a, b, team),
            rules.GetTPosition(team),
            serves ? match::CameraMode::ServingCamera : match::CameraMode::RallyCamera);
      }
    }
  }

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameStateEntity> _serves;
  const ecs::Group<match::GameEntity> _anchors, _requests;
};

class TeleportCameraSystem : public ecs::ReactiveSystem<match::GameEntity> {
 public:
  explicit TeleportCameraSystem(match::Contexts& contexts)
      : ReactiveSystem(contexts.game, {G::TeleportCamera.Added()}),
        _cameras(contexts.game.GetGroup(G::GameplayCamera)) {}

 private:
  bool Filter(match::GameEntity& request) override { return request.hasTeleportCamera(); }
  void ExecuteOn(const std::vector<GameEntity*>& requests) override {
    for (GameEntity* request : requests) {
      // If there is no camera entity, the request is still flagged below and so is spent without
      // effect.
      for (GameEntity& entity : _cameras) {
        auto& camera = entity.gameplayCamera();
        camera.SetLookAt(request->teleportCamera().LookAt);
        camera.SetFollow(request->teleportCamera().Follow);
        camera.SetMode(request->teleportCamera().Mode);
        // Comes after the targets and the mode, so that the cut goes to the new view and not to
        // the old one.
        camera.Interface->Cut();
      }
      request->isLateDestroy(true);
    }
  }

  const ecs::Group<match::GameEntity> _cameras;
};

}  // namespace

void RegisterTeleportCameraSystems(match::SystemRegistry& registry) {
  match::AddSystems<ServeTeleportCameraSystem, TeleportCameraSystem>(registry);
}

}  // namespace presentation
