#pragma once

#include "engine/core/date_time.h"
#include "metagame/model/leagues/league_info.h"

namespace json {
class Value;
}

namespace metagame {

// A division of the club league. Its clubs play in groups of BucketSize.
struct ClubLeagueDivisionSpec {
  static constexpr std::string_view NoLeagueNameKey = "club_league_no_league";  // shown for no league

  std::string NameKey, Division;
  // The clubs in a group, and how many of them go up and down.
  int32_t BucketSize = 0, PromoteRegion = 0, DemoteRegion = 0;
  int32_t Order = 0;
  LeagueRewardsInfo Rewards;
};

struct MetagameClubLeagueConfig {
  core::TimeSpan Duration{};                           // of a cycle
  std::vector<ClubLeagueDivisionSpec> OrderedLeagues;  // the lowest first

  void UpdateConfig(const json::Value& data);

  // Throws core::OutOfRange if unknown.
  const ClubLeagueDivisionSpec& GetClubLeagueDivisionSpec(std::string_view division) const;
};

struct ClubSlamDivisionInfo {
  std::string internalName, localizationKey;
  int32_t order = 0;     // position among the divisions
  int32_t levelCap = 0;  // for cards; 0: none
};

// The club slam. Its document has at least one division, and their orders count from 0.
class MetagameClubSlamConfig {
 public:
  void UpdateConfig(const json::Value& data);

  core::TimeSpan CycleRefreshTime = std::chrono::minutes(10);
  // Players who join a club less than this time before a cycle's end get no rewards for the cycle.
  core::TimeSpan CycleRewardsJoinedAtThreshold{};
  bool SoftCurrencyMatchRewardEnabled = false, EnableScoreOptimization = false,
       DoubleSPBoosterEnabled = false;

  std::span<const ClubSlamDivisionInfo> OrderedDivisions() const { return _divisions; }
  // Returns the first one if unknown.
  const ClubSlamDivisionInfo& GetDivisionInfo(std::string_view internalName) const;
  const ClubSlamDivisionInfo& GetFirstDivision() const { return _divisions.front(); }
  const ClubSlamDivisionInfo& GetLastDivision() const { return _divisions.back(); }
  // Returns null after the last one.
  const ClubSlamDivisionInfo* GetNextDivision(const ClubSlamDivisionInfo& division) const;
  const ClubSlamDivisionInfo* GetPreviousDivision(const ClubSlamDivisionInfo& division) const;

 private:
  const ClubSlamDivisionInfo* At(int32_t order) const;

  std::vector<ClubSlamDivisionInfo> _divisions = {{}};
};

}  // namespace metagame
