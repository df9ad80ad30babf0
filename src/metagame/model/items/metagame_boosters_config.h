#pragma once

#include "engine/core/ordered_map.h"
#include "match/simulation/config/metagame_boosters_config.h"

namespace json {
class Value;
}

namespace metagame {

using match::BoosterConfig;
using match::BoosterType;

class MetagameTourConfigs;

// All boosters of the game, in the order of their document.
class MetagameBoostersConfig : public match::IMetagameBoostersConfig {
 public:
  static constexpr std::string_view kEnergyDrinkBoosterId = "80bfff08-a660-4aca-9287-5eb0b7ad3f96";

  void UpdateConfig(const json::Value& data);  // leaves wrong entries out, and says so

  const BoosterConfig* GetBoosterConfig(std::string_view boosterId) const override;
  const core::OrderedMap<std::string, BoosterConfig>& GetAllBoosters() const { return _boosters; }
  bool IsValidBooster(std::string_view boosterId) const { return _boosters.contains(boosterId); }
  bool IsEquipable(std::string_view boosterId) const;  // for matches

  // Those from a tour on, the earliest first.
  std::vector<BoosterConfig> GetBoostersSortedByUnlockTour(const MetagameTourConfigs& tours,
                                                           int32_t minTour) const;

 private:
  core::OrderedMap<std::string, BoosterConfig> _boosters;
};

}  // namespace metagame
