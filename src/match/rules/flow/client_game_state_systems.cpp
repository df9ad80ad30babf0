#include "match/rules/flow/client_game_state_systems.h"

#include "match/ecs/remove_present.h"
#include "match/model/components/game_state_remote_state_component.h"
#include "match/model/components/point_component.h"
#include "match/model/components/retry_serve_component.h"
#include "match/model/components/serve_component.h"
#include "match/model/components/start_rally_component.h"
#include "match/model/contexts.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/remote_state_context.h"
#include "match/model/remote_state_matcher.h"

namespace match {

using S = GameStateMatcher;

ClientGameStateSystem::ClientGameStateSystem(Contexts& contexts)
    : _remoteStates(contexts.remoteState.GetGroup(RemoteStateMatcher::AllOf(
          RemoteStateMatcher::GameStateRemoteState, RemoteStateMatcher::Processed))),
      _localStates(contexts.gameState.GetGroup(S::LocalGameState)) {}

void ClientGameStateSystem::Execute() {
  for (const RemoteStateEntity& remote : _remoteStates)
    for (GameStateEntity& local : _localStates) OverwriteGameState(local, remote.gameStateRemoteState());
}

// What stays keeps its component and is written in place: only what comes and goes is an event.
void ClientGameStateSystem::OverwriteGameState(GameStateEntity& local,
                                               const GameStateRemoteStateComponent& remote) {
  if (!remote.Serve) {
    ecs::RemovePresent(local, {S::Serve});
  } else if (local.hasServe()) {
    local.serve() = {remote.ServeServerId, remote.ServeDuration};
  } else {
    local.AddServe(remote.ServeServerId, remote.ServeDuration);
  }

  if (!remote.Point) {
    ecs::RemovePresent(local, {S::Point});
  } else if (local.hasPoint()) {
    local.point().ScoringTeam = remote.ScoringTeam;
  } else {
    local.AddPoint(remote.ScoringTeam, remote.IsFootballGoal);
  }

  local.isFault(remote.Fault);
  local.isLet(remote.Let && !remote.RetryServe);
  local.isOfficialReview(remote.OfficialReview);
  local.isNoReview(remote.NoReview);
  local.isIntermission(remote.Intermission);

  if (remote.GameEnded) {
    local.ReplaceEndGame(remote.WinnerTeam, remote.ForfeitIds);
  } else {
    ecs::RemovePresent(local, {S::EndGame});
  }

  if (!remote.StartRally) {
    ecs::RemovePresent(local, {S::StartRally});
  } else if (local.hasStartRally()) {
    local.startRally().ServerId = remote.ServerId;
  } else {
    local.AddStartRally(remote.ServerId);
  }

  if (!remote.RetryServe) {
    ecs::RemovePresent(local, {S::RetryServe});
  } else if (local.hasRetryServe()) {
    local.retryServe() = {remote.ServingTimesTried, remote.Let};
  } else {
    local.AddRetryServe(remote.ServingTimesTried, remote.Let);
  }
}

ClientFlagMirrorSystem::ClientFlagMirrorSystem(Contexts& contexts, ecs::Holding<GameStateEntity> flag)
    : ReactiveSystem(contexts.gameState, {flag.AddedOrRemoved()}),
      _flag(flag.component),
      _localStates(contexts.gameState.GetGroup(S::LocalGameState)) {}

bool ClientFlagMirrorSystem::Filter(GameStateEntity& entity) { return entity.isGameState(); }

void ClientFlagMirrorSystem::ExecuteOn(const std::vector<GameStateEntity*>& predicted) {
  for (const GameStateEntity* state : predicted)
    for (GameStateEntity& local : _localStates) local.SetFlag(_flag, state->Has(_flag));
}

}  // namespace match
