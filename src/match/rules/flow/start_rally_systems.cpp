#include "match/rules/flow/start_rally_systems.h"

#include "match/ecs/remove_present.h"
#include "match/model/components/retry_serve_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/score_component.h"
#include "match/model/components/server_component.h"
#include "match/model/components/start_rally_component.h"
#include "match/model/components/team_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/rules/skills/character_buff_reset_systems.h"
#include "match/simulation/config/rules.h"

namespace match {

namespace {

void OrderRally(GameStateEntity& state) {
  const ScoreComponent& score = state.score();
  state.AddStartRally(state.rules().Rules->GetServer(score.ScoreTeamA, score.ScoreTeamB));
}

void ForgetLastServe(GameEntity& player) {
  using M = GameMatcher;
  ecs::RemovePresent(player, {M::Stroker, M::Receiver, M::ScoreBuff});
  RemoveCharacterBuffs(player);
}

}  // namespace

StartRallyWhenGameStartsSystem::StartRallyWhenGameStartsSystem(Contexts& contexts)
    : _startGame(contexts.gameState.GetGroup(
          GameStateMatcher::StartGame.NoneOf(GameStateMatcher::StartWithoutRally))),
      _delayedStart(contexts.gameState.GetGroup(GameStateMatcher::DelayedStartRally)) {}

void StartRallyWhenGameStartsSystem::Execute() {
  for (GameStateEntity& state : _startGame) OrderRally(state);
  for (GameStateEntity& state : _delayedStart) {
    OrderRally(state);
    state.isDelayedStartRally(false);
  }
}

StartRallySystem::StartRallySystem(Contexts& contexts)
    : _contexts(contexts),
      _startRally(contexts.gameState.GetGroup(GameStateMatcher::StartRally)),
      _scores(contexts.gameState.GetGroup(GameStateMatcher::Score)),
      _players(contexts.game.GetGroup(GameMatcher::Player)) {}

void StartRallySystem::Execute() {
  for (GameStateEntity& state : _startRally) {
    for (GameEntity& player : _players) {
      ForgetLastServe(player);
      if (player.hasServer()) player.RemoveServer();
    }
    GameEntity& server = _contexts.game.GetEntitiesWithPlayer(state.startRally().ServerId).Single();
    server.AddServer(0);
    for (GameStateEntity& scored : _scores) {
      scored.score().CurrentRallyLength = 0;
      scored.score().ServeHistory.push_back(server.team().Team);
    }
  }
}

RetryServeSystem::RetryServeSystem(Contexts& contexts)
    : _retryServe(contexts.gameState.GetGroup(GameStateMatcher::RetryServe)),
      _servers(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Player, GameMatcher::Server))),
      _players(contexts.game.GetGroup(GameMatcher::Player)) {}

void RetryServeSystem::Execute() {
  for (GameStateEntity& state : _retryServe) {
    _servers.Single().server().TimesTried = state.retryServe().TimesTried;
    for (GameEntity& player : _players) ForgetLastServe(player);
  }
}

}  // namespace match
