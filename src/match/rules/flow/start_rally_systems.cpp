/*
 * Turns requests on the game state into a player who is ready to serve. A started match, or a
 * delayed request, becomes StartRally with a server chosen from the score. StartRally then moves
 * the Server component to that player, whereas RetryServe leaves it in place and changes only the
 * number of tries. The systems call nothing on each other: they are linked by these components
 * alone.
 */
#include "match/ecs/group.h"
#include "match/ecs/remove_present.h"
#include "match/ecs/system.h"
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
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// The state needs both Score and Rules. The server is derived from the two teams' points, so the
// score must be up to date before a rally is ordered.
void OrderRally(GameStateEntity& state) {
  const ScoreComponent& score = state.score();
  state.AddStartRally(state.rules().Rules->GetServer(score.ScoreTeamA, score.ScoreTeamB));
}

// Leaves the Server component alone, because a retried serve stays with the same player.
// StartRallySystem removes it separately.
void ForgetLastServe(GameEntity& player) {
  using M = GameMatcher;
  ecs::RemoveIfPresent(player, {M::Stroker, M::Receiver, M::ScoreBuff});
  RemoveCharacterBuffs(player);
}

// Orders the first rally. Guided matches begin without one and ask for it later.
class StartRallyWhenGameStartsSystem : public ecs::IExecuteSystem {
 public:
  explicit StartRallyWhenGameStartsSystem(Contexts& contexts)
      : _startGame(contexts.gameState.GetGroup(
            GameStateMatcher::StartGame.NoneOf(GameStateMatcher::StartWithoutRally))),
        _delayedStart(contexts.gameState.GetGroup(GameStateMatcher::DelayedStartRally)) {}

  void Execute() override {
    for (GameStateEntity& state : _startGame) OrderRally(state);
    for (GameStateEntity& state : _delayedStart) {
      OrderRally(state);
      // One request orders one rally. StartGame isn't cleared here but by the system that
      // announces the start.
      state.isDelayedStartRally(false);
    }
  }

 private:
  const ecs::Group<GameStateEntity> _startGame;
  const ecs::Group<GameStateEntity> _delayedStart;
};

// Gives the serve to the player named in StartRally, and clears what the last rally left.
class StartRallySystem : public ecs::IExecuteSystem {
 public:
  explicit StartRallySystem(Contexts& contexts)
      : _contexts(contexts),
        _startRally(contexts.gameState.GetGroup(GameStateMatcher::StartRally)),
        _scores(contexts.gameState.GetGroup(GameStateMatcher::Score)),
        _players(contexts.game.GetGroup(GameMatcher::Player)) {}

  void Execute() override {
    for (GameStateEntity& state : _startRally) {
      // Every player is cleared before the new server is named. The other way round, the loop
      // would take the role away again.
      for (GameEntity& player : _players) {
        ForgetLastServe(player);
        if (player.hasServer()) player.RemoveServer();
      }
      // Relies on exactly one player having this id.
      GameEntity& server = _contexts.game.GetEntitiesWithPlayer(state.startRally().ServerId).Single();
      // A new serve starts with no tries used, the count that RetryServeSystem overwrites later.
      server.AddServer(0);
      for (GameStateEntity& scored : _scores) {
        scored.score().CurrentRallyLength = 0;
        // Grows by one entry for each rally started, not for each try: two rallies, the first with
        // a retried serve, leave two entries.
        scored.score().ServeHistory.push_back(server.team().Team);
      }
    }
  }

 private:
  Contexts& _contexts;
  const ecs::Group<GameStateEntity> _startRally;
  const ecs::Group<GameStateEntity> _scores;
  const ecs::Group<GameEntity> _players;
};

// The same player serves once more.
class RetryServeSystem : public ecs::IExecuteSystem {
 public:
  explicit RetryServeSystem(Contexts& contexts)
      : _retryServe(contexts.gameState.GetGroup(GameStateMatcher::RetryServe)),
        _servers(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Player, GameMatcher::Server))),
        _players(contexts.game.GetGroup(GameMatcher::Player)) {}

  void Execute() override {
    for (GameStateEntity& state : _retryServe) {
      // Needs exactly one player with the Server component, which is what StartRallySystem leaves
      // behind.
      _servers.Single().server().TimesTried = state.retryServe().TimesTried;
      for (GameEntity& player : _players) ForgetLastServe(player);
    }
  }

 private:
  const ecs::Group<GameStateEntity> _retryServe;
  const ecs::Group<GameEntity> _servers;
  const ecs::Group<GameEntity> _players;
};

}  // namespace

void RegisterStartRallySystems(SystemRegistry& registry) {
  AddSystems<StartRallyWhenGameStartsSystem, StartRallySystem, RetryServeSystem>(registry);
}

}  // namespace match
