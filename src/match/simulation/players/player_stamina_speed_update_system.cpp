/*
 * Finds the move input that belongs to a player's current tick, works out his speed towards its
 * target and stores a reduced value as his stamina speed. This is separate from the speed
 * component, which stays as it is, so the saving doesn't slow him down here. At the end the
 * minigame flag is cleared, so it has to be set again for another run.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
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
#include "match/simulation/players/simulation_utils.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Makes runs cost less stamina while the player isn't in a hurry.
class PlayerStaminaSpeedUpdateSystem : public ecs::IExecuteSystem {
 public:
  // Either condition makes a player relaxed: the minigame flag or a known time to the opponent's
  // strike. Practice players are left out even if one of them holds.
  PlayerStaminaSpeedUpdateSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config)
      : _contexts(contexts),
        _config(std::move(config)),
        _relaxed(contexts.game.GetGroup(
            GameMatcher::AllOf(GameMatcher::Player, GameMatcher::Position, GameMatcher::Speed,
                               GameMatcher::Clockable)
                .AndAnyOf(GameMatcher::MinigameStaminaConsumption, GameMatcher::TimeToOpponentStrike)
                .NoneOf(GameMatcher::PracticePlayer))),
        _rules(contexts.gameState.GetGroup(GameStateMatcher::Rules)),
        _minigamePlayers(contexts.game.GetGroup(GameMatcher::MinigamePlayer)) {}

  void Execute() override {
    for (GameStateEntity& state : _rules) {
      for (GameEntity& player : _relaxed) {
        for (InputEntity& input : _contexts.input.GetEntitiesWithMoveInput(player.player().Id)) {
          const MoveInputComponent& move = input.moveInput();
          // Inputs for other ticks stay untouched. If several carry the current tick, the last one
          // visited decides.
          if (move.SimulationTick != player.clock().Tick) continue;
          const float speed = SpeedTowards(player, move.Position - player.position().Position,
                                           player.speed().Value, *state.rules().Rules);
          // With a speed of 5 and a factor of 0.6, the run is charged as one at speed 3.
          player.ReplaceStaminaSpeed(speed * SimulationUtils::GetRelaxedK(player, *_config));
        }
      }
    }
    // Must follow the loop above: _relaxed depends on this flag, and a player without a time to
    // the opponent's strike would drop out before his stamina speed was set.
    for (GameEntity& player : _minigamePlayers) player.isMinigameStaminaConsumption(false);
  }

 private:
  Contexts& _contexts;
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<GameEntity> _relaxed;
  const ecs::Group<GameStateEntity> _rules;
  const ecs::Group<GameEntity> _minigamePlayers;
};

}  // namespace

void RegisterPlayerStaminaSpeedUpdateSystem(SystemRegistry& registry) {
  AddSystem<PlayerStaminaSpeedUpdateSystem>(registry);
}

}  // namespace match
