#include "match/simulation/players/simulation_utils.h"

#include "match/model/components/character_stamina_buff_component.h"
#include "match/model/components/character_stamina_consumption_component.h"
#include "match/model/components/stamina_buff_component.h"
#include "match/model/game_entity.h"
#include "match/simulation/config/gameplay_config.h"

namespace match::SimulationUtils {

static float OwnOr(const GameEntity& player, float CharacterStaminaConsumptionComponent::*own,
                   float everybodys) {
  if (!player.hasCharacterStaminaConsumption()) return everybodys;
  const float value = player.characterStaminaConsumption().*own;
  return value > core::kSmallestFloat ? value : everybodys;
}

using Own = CharacterStaminaConsumptionComponent;

float GetRelaxedK(const GameEntity& player, const GameplayConfig& config) {
  return OwnOr(player, &Own::RelaxedK, config.StaminaParameters.RelaxedK);
}
float GetStaminaReceiveK(const GameEntity& player, const GameplayConfig& config) {
  return OwnOr(player, &Own::ReceiveK, config.StaminaParameters.ReceiveK);
}
float GetStaminaConsumptionK(const GameEntity& player, const GameplayConfig& config) {
  return OwnOr(player, &Own::K, config.StaminaParameters.K);
}
float GetStaminaShotS(const GameEntity& player, const GameplayConfig& config) {
  return OwnOr(player, &Own::S, config.StaminaParameters.S);
}
float GetStaminaShotM(const GameEntity& player, const GameplayConfig& config) {
  return OwnOr(player, &Own::M, config.StaminaParameters.M);
}

float GetStaminaBuffMultiplier(const GameEntity& player) {
  const float ofString = player.staminaBuff().Multiplier;
  if (!player.hasCharacterStaminaBuff()) return ofString;
  const float ofCharacter = player.characterStaminaBuff().Multiplier;
  return ofCharacter > 1 ? ofString + ofCharacter - 1 : ofString;
}

}  // namespace match::SimulationUtils
