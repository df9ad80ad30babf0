#pragma once

#include "engine/core/json.h"

namespace match {

class CharacterCurveParameters;
class GameContext;
class GameEntity;
struct DeckDependentAttributes;
struct PhysicsAttributes;

// The part of a character that is the same on all its levels and follows its speed.
struct SpeedDependentConstants {
  float ResponseTimeK = 0, UnableToSwingQuotaK = 0;
  float MinRecoverTimeK = 0, MaxRecoverTimeK = 0;
  float ReceiveTimeSurplusThresholdK = 0;
  float MaxPenalizedHandicapTimeK = 0, MaxScoreHandicapScorePenalty = 0;
};

// Developers replace a player's stats in a running match, with a JSON object of the stats to change.
namespace PhysicsStatsOverrideUtils {

inline constexpr const char* StatsOverrideKey = "stats_override_info";  // the preference with the whole text
std::string SavedStatKey(std::string_view stat);                        // and those with single stats
void SaveOverride(const json::Value& data);

// Stats of all ten kinds, as weak, middling and the strongest players have them.
json::Value GetAllMinStatsPreset();
json::Value GetAllAverageStatsPreset();
json::Value GetAllMaxStatsPreset();

// New stamina is full.
void OverrideAttributes(PhysicsAttributes& attributes, DeckDependentAttributes& dependentAttributes,
                        const json::Value& physicsInfoJson, const SpeedDependentConstants& constants,
                        GameEntity& playerEntity);
void ForceSlowdownFactor(GameContext& context, const json::Value& data);
void SetScoreByBallHeightWeight(GameEntity& playerEntity, const json::Value& data);

// All of it, from the text that was sent. A text that can't be read is logged and changes nothing.
void OverridePlayer(GameContext& context, int32_t playerId, const std::string& physicsInfo,
                    const SpeedDependentConstants& constants, const CharacterCurveParameters& curves);

}  // namespace PhysicsStatsOverrideUtils
}  // namespace match
