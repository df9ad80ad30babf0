#pragma once

#include "metagame/model/shop/metagame_champion_badge_config.h"

namespace metagame {

// A player's champion badge. Client and back end both add the gems for a match, so that the client needn't
// wait for the back end.
struct PlayerChampionBadge {
  int32_t HardCurrency = 0, Level = 0;
  std::string TourId;  // the tour whose badges apply
  bool UsedLastChance = false;
  int64_t ExpiresAt = 0;    // Unix seconds; 0: never
  int32_t RefuseCount = 0;  // how often the player refused to buy it at this level

  static PlayerChampionBadge Read(const json::Value& state);
  json::Value ToJson() const;

  // Throws if the tour has no badges.
  static const ChampionBadge& GetDefinition(const MetagameChampionBadgeConfig& config, int32_t level,
                                            std::string_view tourId) {
    return config.ChampionBadgesPerTour().at(tourId).GetChampionBadgeForLevel(level);
  }
  const ChampionBadge& Definition(const MetagameChampionBadgeConfig& config) const {
    return GetDefinition(config, Level, TourId);
  }

  void BeginLevel(const MetagameChampionBadgeConfig& config, int32_t level, const std::string& tourId);
  // Adds the gems for a match's points. Returns false if there are none to add.
  bool Fill(const MetagameChampionBadgeConfig& config, int32_t playerScore, float multiplier, int64_t now);
};

}  // namespace metagame
