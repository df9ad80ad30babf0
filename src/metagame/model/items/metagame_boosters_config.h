#pragma once

#include "engine/core/ordered_map.h"
#include "match/simulation/config/i_metagame_boosters_config.h"

namespace json {
class Value;
}

namespace metagame {

using match::BoosterConfig;
using match::BoosterType;

class MetagameTourConfigs;

// A booster that the player has. Read with json::Read.
struct BoosterInfo {
  std::string BoosterId;
  int32_t Quantity = 0;
  bool IsEquipped = false;
};

// All boosters of the game, in the order of their document.
class MetagameBoostersConfig : public match::IMetagameBoostersConfig {
 public:
  static constexpr std::string_view kDoubleSPBoosterId = "d2adf654-3030-4144-bd2b-ae0418845471",
                                    kEnergyDrinkBoosterId = "80bfff08-a660-4aca-9287-5eb0b7ad3f96",
                                    kWildcardCommonId = "4d27f572-bc23-45e5-8b2c-35f74990dc34",
                                    kWildcardRareId = "204416e8-e98f-473b-b33d-e7b245d84a3c",
                                    kWildcardEpicId = "0dc0ff8c-a7ab-4ba9-b95c-1f8bc094010f",
                                    kWildcardCharacterId = "52491ffe-64a2-4d1e-b748-9dc9b4db9343",
                                    kWildcardStringId = "0742d144-b43f-422c-a067-fc392bcc443b",
                                    kSMShardWildId = "bd6b35f0-e318-4458-8ced-f1c1d8ab116f";
  // What the inventory counts as wildcards. Includes the wild shard, for which IsWildcard returns false.
  static constexpr std::array kWildcardInventoryIds = {kWildcardCommonId, kWildcardRareId,
                                                       kWildcardEpicId,   kWildcardCharacterId,
                                                       kWildcardStringId, kSMShardWildId};

  // Returns the id of a wildcard by its name in passes, such as "wildcard_rare". Empty for any other name.
  static std::string_view WildcardNamed(std::string_view name);

  void UpdateConfig(const json::Value& data);  // skips invalid entries and logs them

  const BoosterConfig* GetBoosterConfig(std::string_view boosterId) const override;
  const core::OrderedMap<std::string, BoosterConfig>& GetAllBoosters() const { return _boosters; }
  bool IsValidBooster(std::string_view boosterId) const { return _boosters.contains(boosterId); }
  bool IsEquipable(std::string_view boosterId) const;  // whether it can be taken into matches

  BoosterType GetBoosterType(std::string_view boosterId) const;      // throws if unknown
  BoosterType GetBoosterTypeSafe(std::string_view boosterId) const;  // UNKNOWN if unknown
  bool IsPowerUp(std::string_view boosterId) const {
    return GetBoosterType(boosterId) == BoosterType::ENERGY_DRINK;
  }
  static bool IsWildcard(std::string_view boosterId);
  static bool IsSMShard(BoosterType type);

  static int32_t OwnedWildcardCount(const core::OrderedMap<std::string, BoosterInfo>& playerBoosters);

  // Boosters that `minTour` or a later tour unlocks, the earliest first.
  std::vector<const BoosterConfig*> GetBoostersSortedByUnlockTour(const MetagameTourConfigs& tours,
                                                                  int32_t minTour) const;

 private:
  core::OrderedMap<std::string, BoosterConfig> _boosters;
};

}  // namespace metagame
