#pragma once

#include "engine/core/json.h"

namespace match {

class CharacterCurveParameters;
class GameContext;
class GameEntity;
struct DeckDependentAttributes;
struct PhysicsAttributes;

// Constants of a character that are the same on all levels, for values that depend on the character's speed.
struct SpeedDependentConstants {
  float ResponseTimeK = 0, UnableToSwingQuotaK = 0;
  float MinRecoverTimeK = 0, MaxRecoverTimeK = 0;
  float ReceiveTimeSurplusThresholdK = 0;
  float MaxPenalizedHandicapTimeK = 0, MaxScoreHandicapScorePenalty = 0;
};

// Developers replace a player's stats in a running match, with a JSON object of the stats to change.
namespace PhysicsStatsOverrideUtils {

inline constexpr const char* StatsOverrideKey = "stats_override_info";  // preference with the JSON text
std::string SavedStatKey(std::string_view stat);                        // preference with this one stat
void SaveOverride(const json::Value& data);

// All ten stats, as weak, average and the strongest players have them.
json::Value GetAllMinStatsPreset();
json::Value GetAllAverageStatsPreset();
json::Value GetAllMaxStatsPreset();

// If the stats include stamina, it is refilled.
void OverrideAttributes(PhysicsAttributes& attributes, DeckDependentAttributes& dependentAttributes,
                        const json::Value& physicsInfoJson, const SpeedDependentConstants& constants,
                        GameEntity& playerEntity);
void ForceSlowdownFactor(GameContext& context, const json::Value& data);
void SetScoreByBallHeightWeight(GameEntity& playerEntity, const json::Value& data);

// Applies all stats in the text that was sent. A text that can't be read is logged and changes nothing.
void OverridePlayer(GameContext& context, int32_t playerId, const std::string& physicsInfo,
                    const SpeedDependentConstants& constants, const CharacterCurveParameters& curves);

}  // namespace PhysicsStatsOverrideUtils
}  // namespace match
