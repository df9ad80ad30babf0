/*
 * Turns booster inputs into stamina for the players who sent them. Execute pairs inputs with
 * players by id and tick, ConsumeBooster looks the booster up among those equipped and in the
 * config, and ConsumeEnergyDrink checks stock and cooldown before it changes anything. The
 * player's fixed timer doubles as the cooldown, and the equipped booster itself keeps count of its
 * uses.
 */
#include "match/rules/skills/booster_system.h"

#include "engine/core/log.h"
#include "match/model/components/booster_input_component.h"
#include "match/model/components/boosters_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/stamina_buff_component.h"
#include "match/model/components/stamina_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_context.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/config/i_metagame_boosters_config.h"
#include "match/simulation/systems/add_system.h"

namespace match {

using M = GameMatcher;

BoosterSystem::BoosterSystem(Contexts& contexts, std::shared_ptr<const IMetagameBoostersConfig> boosters)
    : _contexts(contexts),
      _boosters(std::move(boosters)),
      _players(
          contexts.game.GetGroup(M::AllOf(M::Player, M::Clock, M::Stamina, M::StaminaBuff, M::Boosters))) {}

void BoosterSystem::Execute() {
  // An input counts on the exact tick it names; with any other SimulationTick it is passed over.
  for (GameEntity& player : _players)
    for (const InputEntity& input : _contexts.input.GetEntitiesWithBoosterInput(player.player().Id))
      if (input.boosterInput().SimulationTick == player.clock().Tick)
        ConsumeBooster(player, input.boosterInput().BoosterId);
}

void BoosterSystem::ConsumeBooster(GameEntity& player, const std::string& boosterId) const {
  // Held by reference because ConsumeEnergyDrink counts the use in the element found here. In a
  // copy the count would be lost and the limit would never be reached.
  std::vector<PlayerBooster>& equipped = player.boosters().EquippedBoosters;
  const auto booster = std::ranges::find(equipped, boosterId, &PlayerBooster::BoosterId);
  if (booster == equipped.end()) return;
  const BoosterConfig* config = _boosters ? _boosters->GetBoosterConfig(boosterId) : nullptr;
  if (!config)
    logging::Error("Invalid booster: {0}", {boosterId});
  else if (config->Type != BoosterType::ENERGY_DRINK)
    logging::Error("Trying to consume a {0} booster ({1}) during match",
                   {core::Name(config->Type), boosterId});
  else
    ConsumeEnergyDrink(player, *booster, *config);
}

void BoosterSystem::ConsumeEnergyDrink(GameEntity& player, PlayerBooster& drink,
                                       const BoosterConfig& config) const {
  // A player without a timer has not drunk yet or has no cooldown left, so only a present,
  // unexpired timer blocks.
  const bool isCoolingDown = player.hasFixedTimer() && !player.isExpired();
  if (drink.ConsumedAmount >= drink.InitialAmount || isCoolingDown) return;
  const auto ticks = [&](const char* effect) {
    // Rounds down to whole ticks: 1.9 seconds at a step of 0.5 give 3 ticks, and less than one
    // step gives 0.
    return core::FloorToInt32(config.Effect(effect) / _contexts.time.FixedStep);
  };
  player.ReplaceFixedTimer(ticks("cooldownTimeSec"));
  // A flag left over from the last cooldown would make the new one count as finished at once.
  player.isExpired(false);
  ++drink.ConsumedAmount;

  StaminaComponent& stamina = player.stamina();
  // The buff's multiplier is divided out, so a drink fills only up to the unbuffed maximum. With
  // MaxValue 150 and Multiplier 1.5, full is 100: at an increment of 30, a value of 80 gains 20,
  // and a value of 110 gains 0 instead of losing 10.
  const float full = stamina.MaxValue / player.staminaBuff().Multiplier;
  const auto refill = [&](float value) {
    return std::max(0.f, std::min(full - value, config.Effect("staminaIncrement")));
  };
  const float increment = refill(stamina.CurrentValue);
  stamina.CurrentValue += increment;
  stamina.EnergyDrinkVisualStamina += increment;
  // Measured from RallyValue's own distance to full, so it may grow by another amount than
  // CurrentValue.
  stamina.RallyValue += refill(stamina.RallyValue);
  stamina.FreezeUntil = player.clock().Tick + ticks("freezeStaminaTimeSec");
}

void RegisterBoosterSystem(SystemRegistry& registry) {
  AddSystem<BoosterSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<BoosterSystem>(build.Contexts, build.Config->BoostersConfig);
  });
}

}  // namespace match
