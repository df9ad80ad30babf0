#pragma once

namespace match {
class GameEntity;
struct GameplayConfig;
}  // namespace match

// What stamina costs a player: his character's own constants where it has them, otherwise everybody's.
namespace match::SimulationUtils {

float GetRelaxedK(const GameEntity& player, const GameplayConfig& config);
float GetStaminaReceiveK(const GameEntity& player, const GameplayConfig& config);
float GetStaminaConsumptionK(const GameEntity& player, const GameplayConfig& config);
float GetStaminaShotS(const GameEntity& player, const GameplayConfig& config);
float GetStaminaShotM(const GameEntity& player, const GameplayConfig& config);

// By how much string and character together raise his stamina.
float GetStaminaBuffMultiplier(const GameEntity& player);

}  // namespace match::SimulationUtils
