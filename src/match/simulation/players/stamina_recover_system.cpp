#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/stamina_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/players/simulation_utils.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Restores part of the stamina spent in a rally before the next serve. Runs on the server only.
class StaminaRecoverSystem : public ecs::IExecuteSystem {
 public:
  StaminaRecoverSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config)
      : _config(std::move(config)),
        _players(contexts.game.GetGroup(GameMatcher::Stamina)),
        _serves(contexts.gameState.GetGroup(
            GameStateMatcher::AnyOf(GameStateMatcher::RetryServe, GameStateMatcher::StartRally))) {}

  void Execute() override {
    for (uint32_t i = 0; i < _serves.Count(); ++i) {
      for (GameEntity& player : _players) {
        StaminaComponent& stamina = player.stamina();
        // The part of the maximum that comes from buffs is restored fully, the rest only in part.
        const float whole =
            stamina.MaxValue - stamina.MaxValue / SimulationUtils::GetStaminaBuffMultiplier(player);
        const float used = stamina.RallyValue - stamina.CurrentValue;
        const float kept = stamina.CurrentValue - std::max(whole - used, 0.f);
        const float share = std::max(used - whole, 0.f) * _config->StaminaParameters.StaminaRallyRecoverRatio;
        stamina.CurrentValue = std::min(whole + (kept + share), stamina.MaxValue);
        stamina.EnergyDrinkVisualStamina =
            std::max(stamina.EnergyDrinkVisualStamina - (stamina.CurrentValue - kept), 0.f);
        stamina.RallyValue = stamina.CurrentValue;
      }
    }
  }

 private:
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<GameEntity> _players;
  const ecs::Group<GameStateEntity> _serves;
};

}  // namespace

void RegisterStaminaRecoverSystem(SystemRegistry& registry) { AddSystem<StaminaRecoverSystem>(registry); }

}  // namespace match
