/*
 * Moves the match timing between JSON, the stored preferences and the struct. One table ties each
 * field to its two keys, and reading, writing and storing all loop over it. Only the JSON
 * constructor checks values; the preferences are taken as they were stored.
 */
#include "match/simulation/config/gameplay_remote_config.h"

#include "engine/core/fields.h"
#include "engine/core/preferences.h"

namespace match {

namespace {

// The member pointer lets one loop reach each field of whichever config it is applied to.
struct Field {
  const char *json, *preference;
  float GameplayRemoteConfig::*value;
};
// A new field needs a row here to be sent and stored. Changing a preference key makes values
// stored under the old one unreachable, so the fallback is used instead.
constexpr Field kFields[] = {
    {"maxTTL", "gameplay_max_ttl", &GameplayRemoteConfig::MaxTTL},
    {"fixedDeltaTime", "gameplay_fixed_delta_time", &GameplayRemoteConfig::FixedDeltaTime},
    {"generalLatencyTolerance", "general_latency_tolerance", &GameplayRemoteConfig::GeneralLatencyTolerance},
    {"receiveLatencyTolerance", "receive_latency_tolerance", &GameplayRemoteConfig::ReceiveLatencyTolerance},
    {"strokeTimeTolerance", "stroke_time_tolerance", &GameplayRemoteConfig::StrokeTimeTolerance},
    {"minStrokeTime", "min_stroke_time", &GameplayRemoteConfig::MinStrokeTime},
};

}  // namespace

GameplayRemoteConfig::GameplayRemoteConfig(const json::Value& data) {
  for (const auto& [key, preference, field] : kFields) {
    const json::Value& value = data[key];
    // Skipping leaves the default member initialiser in place.
    if (value.IsNull()) continue;
    const std::string place = "gameplayConfig/" + std::string(key);
    this->*field = json::Read<float>(value, json::Lenient, place);
    // NaN and infinity are rejected for every field, whereas zero and negative values get this
    // far.
    if (!std::isfinite(this->*field)) throw core::Format(place + ": expected a number");
  }
  // These two fall back to their defaults, 2 and 0.05, instead of failing. The four tolerances and
  // times besides them may be zero or negative.
  if (!(MaxTTL > 0)) MaxTTL = GameplayRemoteConfig().MaxTTL;
  if (!(FixedDeltaTime > 0)) FixedDeltaTime = GameplayRemoteConfig().FixedDeltaTime;
}

json::Value GameplayRemoteConfig::ToJson() const {
  json::Value data = json::Object();
  for (const auto& field : kFields) data.Set(field.json, this->*field.value);
  return data;
}

GameplayRemoteConfig GameplayRemoteConfig::Online() {
  GameplayRemoteConfig config;
  config.GeneralLatencyTolerance = config.ReceiveLatencyTolerance = 1.2f;
  return config;
}

// The parameter is a copy that serves as both the fallback and the result, so the caller's config
// stays unchanged.
GameplayRemoteConfig GameplayRemoteConfig::FromPreferences(GameplayRemoteConfig usual) {
  for (const auto& field : kFields)
    usual.*field.value = core::Preferences::GetFloat(field.preference, usual.*field.value);
  return usual;
}

GameplayRemoteConfig GameplayRemoteConfig::FromPreferences() { return FromPreferences({}); }

void GameplayRemoteConfig::Store() const {
  for (const auto& field : kFields) core::Preferences::SetFloat(field.preference, this->*field.value);
  // Saves once, after all fields are set.
  core::Preferences::Save();
}

}  // namespace match
