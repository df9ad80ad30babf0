#pragma once

#include "metagame/model/shop/metagame_champion_badge_config.h"

namespace metagame {

// A player's badge. His client and the back end both count what matches bring, so that nobody waits.
struct PlayerChampionBadge {
  int32_t HardCurrency = 0, Level = 0;
  std::string TourId;  // whose badges hold
  bool UsedLastChance = false;
  int64_t ExpiresAt = 0;    // Unix seconds; 0: never
  int32_t RefuseCount = 0;  // how often he let it go at this level

  static PlayerChampionBadge Read(const json::Value& state);
  json::Value ToJson() const;

  // An error for a tour without badges.
  static const ChampionBadge& GetDefinition(const MetagameChampionBadgeConfig& config, int32_t level,
                                            std::string_view tourId) {
    return config.ChampionBadgesPerTour().at(tourId).GetChampionBadgeForLevel(level);
  }
  const ChampionBadge& Definition(const MetagameChampionBadgeConfig& config) const {
    return GetDefinition(config, Level, TourId);
  }

  void BeginLevel(const MetagameChampionBadgeConfig& config, int32_t level, const std::string& tourId);
  // For a match's points. False: they bring nothing.
  bool Fill(const MetagameChampionBadgeConfig& config, int32_t playerScore, float multiplier, int64_t now);
};

}  // namespace metagame
