/*
 * Turns a forfeit input into the end of the game. For each player, the system looks up that
 * player's forfeit inputs by id, keeps those made for the player's current tick, and adds EndGame
 * to the running game state with the other team as winner. Whoever handles EndGame later finds the
 * forfeiting player's id in it.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/forfeit_input_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/team_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_entity.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// A player who forfeits ends the game for the other team.
class ForfeitSystem : public ecs::IExecuteSystem {
 public:
  explicit ForfeitSystem(Contexts& contexts)
      : _contexts(contexts),
        _players(contexts.game.GetGroup(GameMatcher::Player)),
        _running(contexts.gameState.GetGroup(
            GameStateMatcher::AllOf(GameStateMatcher::GameState, GameStateMatcher::Score)
                .NoneOf(GameStateMatcher::EndGame))) {}

  // A state that already has EndGame is not in _running, so a forfeit in a later step can't change
  // the winner.
  void Execute() override {
    for (const GameEntity& player : _players) {
      const int32_t id = player.player().Id;
      for (const InputEntity& input : _contexts.input.GetEntitiesWithForfeitInput(id)) {
        // An input counts in just one step: one made for tick 120 is skipped while the player's
        // clock shows 119 or 121.
        if (input.forfeitInput().SimulationTick != player.clock().Tick) continue;
        const Team winner = player.team().Team == Team::A ? Team::B : Team::A;
        for (GameStateEntity& state : _running) state.AddEndGame(winner, {id});
      }
    }
  }

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _players;
  const ecs::Group<GameStateEntity> _running;
};

}  // namespace

void RegisterForfeitSystem(SystemRegistry& registry) {
  AddSystem<ForfeitSystem>(registry, [](MatchBuild& build) {
    // Without ForfeitAllowed the factory returns nullptr in place of a system, so forfeit inputs
    // have no effect here.
    return build.ForfeitAllowed ? std::make_shared<ForfeitSystem>(build.Contexts) : nullptr;
  });
}

}  // namespace match
