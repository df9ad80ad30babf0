#pragma once

#include "engine/core/enumeration.h"

namespace match {

// Signature moves' shards have types from 100 on.
ENUM(BoosterType, int32_t, DOUBLE_SLAM_POINTS, ENERGY_DRINK, WILDCARD_COMMON, WILDCARD_RARE, WILDCARD_EPIC,
     WILDCARD_CHARACTER, WILDCARD_STRING)

struct BoosterConfig {
  std::string Id, Name, MinTour;
  std::map<std::string, float> Effects;
  BoosterType Type = BoosterType::DOUBLE_SLAM_POINTS;
  bool Enabled = false;

  float Effect(const std::string& key) const {  // 0 when it has none
    const auto found = Effects.find(key);
    return found == Effects.end() ? 0 : found->second;
  }
};

class IMetagameBoostersConfig {
 public:
  virtual ~IMetagameBoostersConfig() = default;
  virtual const BoosterConfig* GetBoosterConfig(std::string_view boosterId) const = 0;  // null: unknown
};

}  // namespace match
