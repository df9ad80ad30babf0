#pragma once

namespace match {
class GameEntity;
struct GameplayConfig;
}  // namespace match

// Constants for what costs stamina: the character's own where it has them, otherwise the general ones.
namespace match::SimulationUtils {

float GetRelaxedK(const GameEntity& player, const GameplayConfig& config);
float GetStaminaReceiveK(const GameEntity& player, const GameplayConfig& config);
float GetStaminaConsumptionK(const GameEntity& player, const GameplayConfig& config);
float GetStaminaShotS(const GameEntity& player, const GameplayConfig& config);
float GetStaminaShotM(const GameEntity& player, const GameplayConfig& config);

// Returns the factor by which string and character together raise the player's stamina.
float GetStaminaBuffMultiplier(const GameEntity& player);

}  // namespace match::SimulationUtils
