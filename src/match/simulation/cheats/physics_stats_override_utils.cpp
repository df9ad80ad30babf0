/*
 * Replaces a player's stats and scoring curves from a JSON object while the match runs, and
 * supplies presets and saved preferences for such stats. OverridePlayer parses the text once, then
 * changes the GameplayAttributes of each of the player's entities and has AttributesWrapper carry
 * the results into the entity's components. The ball height weight must be set after that, because
 * AttributesWrapper resets it.
 */
#include "match/simulation/cheats/physics_stats_override_utils.h"

#include "configuration/cheat_data.h"
#include "engine/core/fields.h"
#include "engine/core/log.h"
#include "engine/core/preferences.h"
#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/stamina_component.h"
#include "match/model/components/time_scale_component.h"
#include "match/model/game_context.h"
#include "match/simulation/config/attributes_wrapper.h"
#include "match/simulation/config/gameplay_attributes.h"

namespace match::PhysicsStatsOverrideUtils {
namespace {

constexpr const char* kStamina = "stamina";

struct Stat {
  const char* key;
  float minimum, average, maximum;
};
// Each key must also be in the table in OverrideAttributes, which ignores keys it doesn't know.
// The spelling "fronthand" is part of the JSON format.
constexpr Stat kStats[] = {
    {kStamina, 100.5f, 145.1f, 189.25f},       {"speed", 2.68f, 3.9f, 5.05f},
    {"servePower", 0.74f, 1.1f, 1.4f},         {"backhandPower", 0.71f, 1, 1.33f},
    {"fronthandPower", 0.8f, 1.2f, 1.5f},      {"volleyPower", 0.67f, 1, 1.26f},
    {"serveAccuracy", 63.28f, 91.4f, 119.16f}, {"backhandAccuracy", 0.6f, 0.9f, 1.12f},
    {"fronthandAccuracy", 0.67f, 1, 1.26f},    {"volleyAccuracy", 0.52f, 0.8f, 0.98f},
};

// Takes a pointer to a member, so one loop serves all three levels: Preset(&Stat::maximum) sets
// "speed" to 5.05.
json::Value Preset(float Stat::*level) {
  json::Value preset = json::Object();
  for (const Stat& stat : kStats) preset.Set(stat.key, stat.*level);
  return preset;
}

float Read(const json::Value& value, std::string_view key) {
  return json::Read<float>(value, json::Lenient, key);
}

bool IsSet(const json::Value& data, const char* key) {
  const json::Value* value = data.Find(key);
  return value && json::Read<bool>(*value, json::Lenient, key);
}

}  // namespace

// For example, "speed" is saved under "min_stat_override_speed", whichever level its value came
// from.
std::string SavedStatKey(std::string_view stat) { return "min_stat_override_" + std::string(stat); }

void SaveOverride(const json::Value& data) {
  // Takes the keys as they come, without checking them against kStats. A stat missing from the
  // data keeps its saved value.
  for (const json::Member& stat : data.Members())
    core::Preferences::SetFloat(SavedStatKey(stat.key), Read(stat.value, stat.key));
  core::Preferences::Save();
}

json::Value GetAllMinStatsPreset() { return Preset(&Stat::minimum); }
json::Value GetAllAverageStatsPreset() { return Preset(&Stat::average); }
json::Value GetAllMaxStatsPreset() { return Preset(&Stat::maximum); }

void OverrideAttributes(PhysicsAttributes& attributes, DeckDependentAttributes& dependentAttributes,
                        const json::Value& physicsInfoJson, const SpeedDependentConstants& constants,
                        GameEntity& player) {
  const std::pair<const char*, float*> stats[] = {
      {kStamina, &attributes.Stamina},
      {"speed", &attributes.CharacterSpeed},
      {"servePower", &attributes.ServeAttributes.Power},
      {"backhandPower", &attributes.BackhandAttributes.Power},
      {"fronthandPower", &attributes.ForehandAttributes.Power},
      {"volleyPower", &attributes.VolleyAttributes.Power},
      {"serveAccuracy", &attributes.ServeAttributes.Accuracy},
      {"backhandAccuracy", &attributes.BackhandAttributes.Accuracy},
      {"fronthandAccuracy", &attributes.ForehandAttributes.Accuracy},
      {"volleyAccuracy", &attributes.VolleyAttributes.Accuracy},
  };
  // A stat that isn't in the JSON keeps its present value.
  for (const auto& [key, stat] : stats)
    if (const json::Value* value = physicsInfoJson.Find(key)) *stat = Read(*value, key);
  // Without this check, a change to another stat would also restore the stamina spent so far.
  if (physicsInfoJson.Contains(kStamina)) {
    // Copied before the replacement, so that the fields other than the amounts of stamina carry
    // over.
    const StaminaComponent old = player.stamina();
    player.ReplaceStamina(attributes.Stamina, attributes.Stamina, attributes.Stamina,
                          old.EnergyDrinkVisualStamina, old.FreezeUntil, old.ConsumedValue);
  }

  // These times are for an agility of 1. Before use, they are divided by the player's agility.
  dependentAttributes.ResponseTime = constants.ResponseTimeK;
  // Includes the response time: 0.2 with a quota of 0.1 gives 0.3.
  dependentAttributes.UnableToSwing = constants.ResponseTimeK + constants.UnableToSwingQuotaK;
  dependentAttributes.MinRecoverTime = constants.MinRecoverTimeK;
  dependentAttributes.MaxRecoverTime = constants.MaxRecoverTimeK;
  dependentAttributes.ReceiveTimeSurplusThreshold = constants.ReceiveTimeSurplusThresholdK;
  dependentAttributes.MaxPenalizedHandicapTime = constants.MaxPenalizedHandicapTimeK;
  dependentAttributes.MaxScoreHandicapScorePenalty = constants.MaxScoreHandicapScorePenalty;
}

void ForceSlowdownFactor(GameContext& context, const json::Value& data) {
  // The time scale belongs to the context, so this acts on the whole match and not just on one
  // player. Without the flag, the factor stays as it is.
  if (IsSet(data, "forceSlowdownFactorToOne")) context.timeScale().Factor = 1;
}

void SetScoreByBallHeightWeight(GameEntity& player, const json::Value& data) {
  // Reverses the weights 1 and 0 that AttributesWrapper::ApplyAttributes sets.
  if (IsSet(data, configuration::BallHeightScoreCheatData::EnabledScoreByBallAbsoluteHeightKey))
    player.ReplaceScoreByBallHeightWeight(0, 1);
}

void OverridePlayer(GameContext& context, int32_t playerId, const std::string& physicsInfo,
                    const SpeedDependentConstants& constants, const CharacterCurveParameters& curves) try {
  // Parsed before the loop, so a malformed text fails before any entity is touched.
  const json::Value stats = json::Parse(physicsInfo, "the stats override");
  for (GameEntity& player : context.GetEntitiesWithPlayer(playerId)) {
    // Holding the shared pointer keeps the attributes alive while ApplyAttributes replaces the
    // component they came from.
    const std::shared_ptr<GameplayAttributes> attributes = player.gameplayAttributes().CharacterAttributes;
    attributes->OverrideAttributesSubset(stats, constants, player);
    attributes->OverrideBallScoringCurves(stats, curves);
    // ApplyAttributes writes through the first two pointers, so they need real objects, which go
    // away with this temporary wrapper. It doesn't read the skills, so those pointers can stay
    // empty.
    AttributesWrapper{
        std::make_shared<PhysicsAttributes>(), std::make_shared<DeckDependentAttributes>(), {}, {}}
        .ApplyAttributes(player, attributes);
    ForceSlowdownFactor(context, stats);
    SetScoreByBallHeightWeight(player, stats);
  }
} catch (const core::Error& error) {
  logging::Error(error, "Could not read the stats for player {playerId}", {playerId});
}

}  // namespace match::PhysicsStatsOverrideUtils
