/*
 * Lets a viewer change the end from which the match is seen. An event from the side control only
 * marks the players of the chosen team, and the next Execute does the swap: it moves the anchor
 * from one player to the other, turns the arena, and sets up the cameras anew for the other half.
 */
#include "presentation/camera/change_camera_anchor_system.h"

#include "engine/core/transform.h"
#include "match/model/components/gameplay_camera_component.h"
#include "match/model/components/net_visual_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/root_transform_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/score_component.h"
#include "match/model/components/team_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/aim/net_visual.h"
#include "presentation/camera/i_gameplay_camera.h"

namespace presentation {

using match::GameEntity;
using match::GameStateEntity;
using G = match::GameMatcher;
using S = match::GameStateMatcher;

// _players leaves out whoever has the anchor, so choosing the side already shown marks nobody. The
// callbacks hold `this`, so the system must outlive its connections.
ChangeCameraAnchorSystem::ChangeCameraAnchorSystem(match::Contexts& contexts, ICameraSideControl& control,
                                                   std::shared_ptr<IReplayArenaFlipper> flipper)
    : _players(contexts.game.GetGroup(G::Player.NoneOf(G::CameraAnchor))),
      _requested(contexts.game.GetGroup(G::AllOf(G::Player, G::ChangeCameraToNewAnchor))),
      _anchors(contexts.game.GetGroup(G::AllOf(G::Player, G::CameraAnchor))),
      _cameras(contexts.game.GetGroup(G::GameplayCamera)),
      _nets(contexts.game.GetGroup(G::NetVisual)),
      _scores(contexts.gameState.GetGroup(S::AllOf(S::Rules, S::Score))),
      _flipper(std::move(flipper)),
      _home(control.HomeSideCamera.Add([this] { RequestChange(true); })),
      _opponent(control.OpponentSideCamera.Add([this] { RequestChange(false); })) {}

void ChangeCameraAnchorSystem::RequestChange(bool homeTeam) {
  for (GameEntity& player : _players)
    if (player.isHomeTeam() == homeTeam) player.isChangeCameraToNewAnchor(true);
}

// While nobody has the anchor the inner loop doesn't run, and a request stays until someone does.
void ChangeCameraAnchorSystem::Execute() {
  for (GameEntity& to : _requested)
    for (GameEntity& from : _anchors) Swap(from, to);
}

void ChangeCameraAnchorSystem::Swap(GameEntity& from, GameEntity& to) {
  from.isCameraAnchor(false);
  // The cloth is off just while the arena turns, so that the net doesn't take the jump for
  // movement.
  for (GameEntity& net : _nets) net.netVisual().Visual->DisableCloth();
  _flipper->FlipForPlayer(to.player().Id);
  for (GameEntity& net : _nets) net.netVisual().Visual->EnableCloth();

  // Without a state that has both rules and score the cameras keep their settings, though the
  // anchor still passes on.
  for (GameStateEntity& state : _scores) {
    const match::Rules& rules = *state.rules().Rules;
    for (GameEntity& entity : _cameras) {
      auto& camera = entity.gameplayCamera();
      camera.Interface->ResetSide(rules.GetServeSide(state.score().ScoreTeamA, state.score().ScoreTeamB),
                                  rules.GetHalfCourtSide(to.team().Team));
      // The two players change roles: the new anchor is now the near player and the former one the
      // opponent.
      camera.Interface->SetPlayerTransform(*to.rootTransform().Transform);
      camera.Interface->SetOpponentTransform(*from.rootTransform().Transform);
      camera.SetMode(to.isPlayerServe() ? match::CameraMode::ServingCamera : match::CameraMode::RallyCamera);
      // Both points are set outright and not eased, as the way from one end to the other would
      // lead across the court.
      camera.SetLookAt(rules.GetOpposingTPosition(to.position().Position));
      camera.SetFollow(to.position().Position);
      // The cut comes last, when the new points and mode are in place, so that the picture jumps
      // to them and doesn't blend from the old end.
      camera.Interface->Cut();
    }
  }
  to.isCameraAnchor(true);
  // Clearing the request keeps the next Execute from swapping again.
  to.isChangeCameraToNewAnchor(false);
}

void RegisterChangeCameraAnchorSystem(match::SystemRegistry& registry) {
  match::AddSystem<ChangeCameraAnchorSystem>(
      registry, [](match::MatchBuild& build) -> std::shared_ptr<ecs::ISystem> {
        const auto control = build.Services.Find<ICameraSideControl>();
        // A match without a side control gets an empty feature in place of the system, and the
        // flipper is then not asked for.
        if (!control) return std::make_shared<ecs::Feature>("Swap Camera");
        return std::make_shared<ChangeCameraAnchorSystem>(build.Contexts, *control,
                                                          build.Services.Get<IReplayArenaFlipper>());
      });
}

}  // namespace presentation
