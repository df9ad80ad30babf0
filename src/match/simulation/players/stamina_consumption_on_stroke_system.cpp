#include "match/ecs/group.h"
#include "match/ecs/occasional_system.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/player_items_component.h"
#include "match/model/components/stamina_component.h"
#include "match/model/components/stamina_consumption_modifier_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/components/stroke_input_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/simulation/players/simulation_utils.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Subtracts the stamina that a stroke costs. Serves are free.
class StaminaConsumptionOnStrokeSystem : public ecs::OccasionalSystem {
 public:
  StaminaConsumptionOnStrokeSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config)
      : OccasionalSystem(contexts.input.GetGroup(InputMatcher::StrokeInput)),
        _contexts(contexts),
        _config(std::move(config)),
        _strokeInputs(contexts.input.GetGroup(InputMatcher::StrokeInput)) {}

  void Execute() override {
    for (InputEntity& input : _strokeInputs) {
      GameEntity& player = _contexts.game.GetEntitiesWithPlayer(input.strokeInput().OwnerId).Single();
      if (!player.hasServing() && player.hasPlayerItems() && !player.isPracticePlayer())
        ConsumeStamina(player);
    }
  }

 private:
  void ConsumeStamina(GameEntity& player) const {
    StaminaComponent& stamina = player.stamina();
    if (player.clock().Tick < stamina.FreezeUntil || player.isMinigameNoStroke()) return;
    const float ballSpeed = player.strokeContact().ScoreVariables.BallSpeedAtStrokePosition;
    float cost =
        SimulationUtils::GetStaminaShotM(player, *_config) * ballSpeed +
        SimulationUtils::GetStaminaShotS(player, *_config) * player.playerItems().GetStaminaBaseStat();
    if (player.hasStaminaConsumptionModifier() && cost > 0) {
      StaminaConsumptionModifierComponent& modifier = player.staminaConsumptionModifier();
      modifier.lastStrokeBaseConsumption = cost;
      if (modifier.AllStrokesConsumptionModifier > 0) cost *= 1 - modifier.AllStrokesConsumptionModifier;
      modifier.lastStrokeModifiedConsumption = cost;
    }
    stamina.Consume(cost);
  }

  Contexts& _contexts;
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<InputEntity> _strokeInputs;
};

}  // namespace

void RegisterStaminaConsumptionOnStrokeSystem(SystemRegistry& registry) {
  AddSystem<StaminaConsumptionOnStrokeSystem>(registry);
}

}  // namespace match
