#include "match/simulation/config/gameplay_remote_config.h"

#include "engine/core/json.h"

namespace match {

namespace {

constexpr std::pair<const char*, float GameplayRemoteConfig::*> kFields[] = {
    {"maxTTL", &GameplayRemoteConfig::MaxTTL},
    {"fixedDeltaTime", &GameplayRemoteConfig::FixedDeltaTime},
    {"generalLatencyTolerance", &GameplayRemoteConfig::GeneralLatencyTolerance},
    {"receiveLatencyTolerance", &GameplayRemoteConfig::ReceiveLatencyTolerance},
    {"strokeTimeTolerance", &GameplayRemoteConfig::StrokeTimeTolerance},
    {"minStrokeTime", &GameplayRemoteConfig::MinStrokeTime},
};

}  // namespace

GameplayRemoteConfig::GameplayRemoteConfig(const json::Value& data) {
  for (const auto& [key, field] : kFields) {
    const json::Value& value = data[key];
    if (value.IsNull()) continue;
    if (!value.IsNumber() || !std::isfinite(value.Real()))
      throw core::Format("gameplayConfig/" + std::string(key) + ": expected a number");
    this->*field = static_cast<float>(value.Real());
  }
  if (!(MaxTTL > 0)) MaxTTL = GameplayRemoteConfig().MaxTTL;
  if (!(FixedDeltaTime > 0)) FixedDeltaTime = GameplayRemoteConfig().FixedDeltaTime;
}

json::Value GameplayRemoteConfig::ToJson() const {
  json::Value data = json::Object();
  for (const auto& [key, field] : kFields) data.Set(key, this->*field);
  return data;
}

}  // namespace match
