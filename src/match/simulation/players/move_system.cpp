/*
 * Turns move inputs into runs. Inputs are looked up by player id and used only on the tick they
 * were made for, measured by the player's own clock. The run starts at the player's present
 * position, with a speed that the rules may adjust for the direction, and replaces the run in
 * progress.
 */
#include "match/ecs/group.h"
#include "match/ecs/occasional_system.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/move_input_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/speed_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/input_context.h"
#include "match/simulation/players/player_speed.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Sends players where they tapped.
class MoveSystem : public ecs::OccasionalSystem {
 public:
  explicit MoveSystem(Contexts& contexts)
      : OccasionalSystem(contexts.input.GetGroup(InputMatcher::MoveInput)),
        _contexts(contexts),
        _players(contexts.game.GetGroup(
            GameMatcher::AllOf(GameMatcher::Player, GameMatcher::Position, GameMatcher::Speed,
                               GameMatcher::GameplayAttributes, GameMatcher::Clockable))),
        _rules(contexts.gameState.GetGroup(GameStateMatcher::Rules)) {}

  void Execute() override {
    for (GameEntity& player : _players) {
      for (InputEntity& input : _contexts.input.GetEntitiesWithMoveInput(player.player().Id)) {
        const MoveInputComponent& move = input.moveInput();
        // An input for tick 120 is skipped while the clock shows 119 and also once it shows 121,
        // so it must be present on exactly that tick. Of two inputs for the same tick, the one
        // visited last decides the run.
        if (move.SimulationTick != player.clock().Tick) continue;
        const core::Vector3 start = player.position().Position;
        float speed = player.speed().Value;
        // Without a rules entity the plain speed stands. The result is fed back into the call, so
        // a second rules entity would adjust the speed again.
        for (GameStateEntity& state : _rules)
          speed = SpeedTowards(player, move.Position - start, speed, *state.rules().Rules);
        player.player().LastInputPosition = move.Position;
        player.ReplaceMovement(start, 0, move.Position, speed);
        // Clears the flag that PlayerAutomaticWalkSystem sets, since this run is the player's own.
        player.isJogging(false);
      }
    }
  }

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _players;
  const ecs::Group<GameStateEntity> _rules;
};

}  // namespace

void RegisterMoveSystem(SystemRegistry& registry) { AddSystem<MoveSystem>(registry); }

}  // namespace match
