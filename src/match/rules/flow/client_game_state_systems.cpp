/*
 * Keeps the local game state in line with two sources. Processed remote states are copied over it
 * in full on each run, so a mark set locally disappears if the remote state lacks it. Changes to
 * RetryServe and to some flags on the GameState entity are mirrored by reactive systems as they
 * occur. Both paths write the same components, so the later write stands.
 */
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
#include "match/simulation/systems/add_system.h"

namespace match {

using S = GameStateMatcher;

ClientGameStateSystem::ClientGameStateSystem(Contexts& contexts)
    : _remoteStates(contexts.remoteState.GetGroup(RemoteStateMatcher::AllOf(
          RemoteStateMatcher::GameStateRemoteState, RemoteStateMatcher::Processed))),
      _localStates(contexts.gameState.GetGroup(S::LocalGameState)) {}

// Separate from OverwriteGameState, which can be called from other files and leaves Serve as it
// is. The add is reached only when the component is absent; an existing one is assigned in place.
static void OverwriteServe(GameStateEntity& local, const GameStateRemoteStateComponent& remote) {
  if (!remote.Serve) {
    ecs::RemoveIfPresent(local, {S::Serve});
  } else if (local.hasServe()) {
    local.serve() = {remote.ServeServerId, remote.ServeDuration};
  } else {
    local.AddServe(remote.ServeServerId, remote.ServeDuration);
  }
}

// With no processed remote state the local one stays unchanged; with several, the last one in the
// group wins.
void ClientGameStateSystem::Execute() {
  for (const RemoteStateEntity& remote : _remoteStates)
    for (GameStateEntity& local : _localStates) {
      OverwriteServe(local, remote.gameStateRemoteState());
      OverwriteGameState(local, remote.gameStateRemoteState());
    }
}

void OverwriteGameState(GameStateEntity& state, const GameStateRemoteStateComponent& remote) {
  if (!remote.Point) {
    ecs::RemoveIfPresent(state, {S::Point});
  } else if (state.hasPoint()) {
    state.point() = {remote.ScoringTeam, remote.IsFootballGoal};
  } else {
    state.AddPoint(remote.ScoringTeam, remote.IsFootballGoal);
  }

  state.isFault(remote.Fault);
  // A let that leads to a repeated serve is not shown as Let but travels in RetryServe. With Let
  // and RetryServe both true, the flag is cleared here and IsLet is set below.
  state.isLet(remote.Let && !remote.RetryServe);
  state.isOfficialReview(remote.OfficialReview);
  state.isNoReview(remote.NoReview);
  state.isIntermission(remote.Intermission);

  // Replace covers both a first and a repeated result, so no check for an existing EndGame is
  // needed.
  if (remote.GameEnded) {
    state.ReplaceEndGame(remote.WinnerTeam, remote.ForfeitIds);
  } else {
    ecs::RemoveIfPresent(state, {S::EndGame});
  }

  if (!remote.StartRally) {
    ecs::RemoveIfPresent(state, {S::StartRally});
  } else if (state.hasStartRally()) {
    state.startRally().ServerId = remote.ServerId;
  } else {
    state.AddStartRally(remote.ServerId);
  }

  // TimesTried and IsLet are rewritten together, so a let from an earlier retry cannot linger
  // beside a new count.
  if (!remote.RetryServe) {
    ecs::RemoveIfPresent(state, {S::RetryServe});
  } else if (state.hasRetryServe()) {
    state.retryServe() = {remote.ServingTimesTried, remote.Let};
  } else {
    state.AddRetryServe(remote.ServingTimesTried, remote.Let);
  }
}

ClientRetryServeSystem::ClientRetryServeSystem(Contexts& contexts)
    : ReactiveSystem(contexts.gameState, {S::RetryServe.AddedOrRemoved()}),
      _localStates(contexts.gameState.GetGroup(S::LocalGameState)) {}

// Local states hold RetryServe too. The filter keeps a change on an entity without GameState from
// being copied as if it were a source.
bool ClientRetryServeSystem::Filter(GameStateEntity& entity) { return entity.isGameState(); }

void ClientRetryServeSystem::ExecuteOn(const std::vector<GameStateEntity*>& predicted) {
  for (const GameStateEntity* state : predicted)
    for (GameStateEntity& local : _localStates) {
      // Looks at the state as it is now, not at which event came in: a RetryServe added and
      // removed before this run ends as a removal.
      if (state->hasRetryServe())
        local.ReplaceRetryServe(state->retryServe().TimesTried, state->retryServe().IsLet);
      else
        ecs::RemoveIfPresent(local, {S::RetryServe});
    }
}

// One instance mirrors one flag. It reacts to both setting and clearing, since a missed removal
// would leave the local flag standing.
ClientFlagMirrorSystem::ClientFlagMirrorSystem(Contexts& contexts, ecs::Holding<GameStateEntity> flag)
    : ReactiveSystem(contexts.gameState, {flag.AddedOrRemoved()}),
      _flag(flag.component),
      _localStates(contexts.gameState.GetGroup(S::LocalGameState)) {}

bool ClientFlagMirrorSystem::Filter(GameStateEntity& entity) { return entity.isGameState(); }

// Has gives the flag's present value, so the same call sets or clears it on the local states.
void ClientFlagMirrorSystem::ExecuteOn(const std::vector<GameStateEntity*>& predicted) {
  for (const GameStateEntity* state : predicted)
    for (GameStateEntity& local : _localStates) local.SetFlag(_flag, state->Has(_flag));
}

void RegisterClientGameStateSystems(SystemRegistry& registry) {
  AddSystem<ClientGameStateSystem>(registry);
  // Registers one id for a list of flags, with a separate mirror for each, run together as a
  // feature.
  const auto mirror = [&](SystemId id, std::initializer_list<ecs::Holding<GameStateEntity>> flags) {
    // The flags are copied into a vector because the array behind an initializer list ends with
    // the call, while this factory runs later. Each build gets its own mirrors, tied to its own
    // contexts.
    registry.Add(id, [flags = std::vector(flags)](MatchBuild& build) {
      auto mirrors = std::make_shared<ecs::Feature>();
      for (const auto flag : flags)
        mirrors->Add(std::make_shared<ClientFlagMirrorSystem>(build.Contexts, flag));
      return mirrors;
    });
  };
  mirror("ClientFaultSystem", {S::Fault});
  mirror("ClientIntermissionSystem", {S::Intermission});
  mirror("ClientLetSystem", {S::Let});
  mirror("ClientOfficialReviewSystem", {S::OfficialReview, S::NoReview});
}

}  // namespace match
