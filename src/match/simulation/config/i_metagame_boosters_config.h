/*
 * Describes boosters and how to look them up by id. An implementation supplies GetBoosterConfig,
 * and GetEnergyDrinkConfig builds on it by filtering on the type. The configs are handed out as
 * plain pointers that the caller doesn't own.
 */
#pragma once

#include "engine/core/enumeration.h"

namespace match {

ENUM(BoosterType, int32_t, DOUBLE_SLAM_POINTS, ENERGY_DRINK, WILDCARD_COMMON, WILDCARD_RARE, WILDCARD_EPIC,
     WILDCARD_CHARACTER, WILDCARD_STRING, SM_SHARD_WILD = 100, SM_SHARD_BRUNO, SM_SHARD_CARLA, SM_SHARD_DENIS,
     SM_SHARD_RAFAEL, SM_SHARD_FIONA, SM_SHARD_GRETA, SM_SHARD_HAMID, SM_SHARD_IGOR, SM_SHARD_NILS,
     SM_SHARD_SELMA, SM_SHARD_MINHO, SM_SHARD_YUNA, SM_SHARD_OLGA, SM_SHARD_PETRA, SM_SHARD_MAYA,
     SM_SHARD_SIMON, SM_SHARD_TOBIAS, SM_SHARD_TAREK, SM_SHARD_INES, SM_SHARD_ODILE, SM_SHARD_RAVI,
     SM_SHARD_SENA, SM_SHARD_KAYA, SM_SHARD_LIOR, SM_SHARD_ZORA, SM_SHARD_WREN, UNKNOWN = 9999)

struct BoosterConfig {
  std::string Id, Name, MinTour;
  std::map<std::string, float> Effects;
  // A config whose type is never set counts as DOUBLE_SLAM_POINTS, not as UNKNOWN.
  BoosterType Type = BoosterType::DOUBLE_SLAM_POINTS;
  bool Enabled = false;

  // An effect stored as 0 can't be told from a missing one. Uses find because operator[] would
  // insert the key and isn't available on a const map.
  float Effect(const std::string& key) const {  // 0 when it has none
    const auto found = Effects.find(key);
    return found == Effects.end() ? 0 : found->second;
  }
};

class IMetagameBoostersConfig {
 public:
  virtual ~IMetagameBoostersConfig() = default;
  virtual const BoosterConfig* GetBoosterConfig(std::string_view boosterId) const = 0;  // null: unknown

  // Returns null if the booster is no energy drink.
  const BoosterConfig* GetEnergyDrinkConfig(std::string_view boosterId) const {
    // An unknown id and a booster of another type both give null. Enabled isn't considered, so a
    // disabled drink is returned too.
    const BoosterConfig* config = GetBoosterConfig(boosterId);
    return config && config->Type == BoosterType::ENERGY_DRINK ? config : nullptr;
  }
};

}  // namespace match
