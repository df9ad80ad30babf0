#pragma once

#include "engine/core/date_time.h"
#include "engine/core/ordered_map.h"

namespace configuration {
class IRuntimeConfiguration;
}
namespace json {
class Value;
}

namespace metagame {

// Gems for the points of a match, offered after a series of wins.
struct ChampionBadge {
  int32_t HardCurrencyPerPoint = 0, Level = 0, MaxHardCurrency = 0, MinHardCurrency = 0;
  std::string ProductSKU;  // empty: free

  bool IsFree() const { return ProductSKU.empty(); }
};

// A tour's badges, one for each level. An empty list is rejected when it is read.
struct TourChampionBadges {
  std::vector<ChampionBadge> Badges;

  int32_t MinLevel() const { return Badges.front().Level; }
  int32_t MaxLevel() const { return Badges.back().Level; }
  int32_t GetCappedLevel(int32_t level) const { return std::clamp(level, MinLevel(), MaxLevel()); }
  const ChampionBadge& GetChampionBadgeForLevel(int32_t level) const {
    return Badges[GetCappedLevel(level) - MinLevel()];
  }
};

class MetagameChampionBadgeConfig {
 public:
  using Tours = core::OrderedMap<std::string, TourChampionBadges>;

  explicit MetagameChampionBadgeConfig(
      std::shared_ptr<const configuration::IRuntimeConfiguration> configuration)
      : _configuration(std::move(configuration)) {}

  void UpdateConfig(const json::Value& data);  // a document without content changes nothing

  core::OrderedMap<std::string, Tours> TourChampionBadgesPerGroup;  // by group of players
  int32_t MinWinCountOnboarding = 0;
  core::TimeSpan ExpireTime{};  // how long an offer is valid

  bool Enabled() const;
  const std::string& Group() const;
  const Tours& ChampionBadgesPerTour() const;  // of this player's group, or else of "default"
  bool HasAnyMaxRefuseCount() const;
  int32_t GetMaxRefuseCount(int32_t level) const;  // 0: no limit

 private:
  std::shared_ptr<const configuration::IRuntimeConfiguration> _configuration;
};

}  // namespace metagame
