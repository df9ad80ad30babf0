#pragma once

#include "engine/core/ordered_map.h"

namespace metagame {

// Match bags for the places from Start to End.
struct LeagueRewardInfo {
  int32_t Start = 0, End = 0;
  std::string ChestTourId;
  core::OrderedMap<std::string, int32_t> Chests;  // by subtype
};

// Rewards by rank, for leagues of players and of clubs.
struct LeagueRewardsInfo : std::vector<LeagueRewardInfo> {
  using vector::vector;

  // Returns null if there is none. If ranges overlap, the last one counts.
  const LeagueRewardInfo* GetPositionsReward(int32_t position) const;
};

// A weekly league.
struct LeagueInfoHolder {
  int32_t FullLeagueSize = 0, Difficulty = 0;
  float RewardMultiplier = 1;  // for what matches give
  std::string Type, NameKey;
  LeagueRewardsInfo RewardInfos;

  int32_t RewardBonusPercentage() const;
};

// The player's current league.
struct PlayerLeagueInfo {
  std::string LeagueId, Type, NameKey;
  int64_t ValidUntilUnixTimeSeconds = 0;
};

struct LeaguePlayerEntry {
  std::string PublicId, Name;
  int32_t Rank = 0;  // from 1
  int64_t Earnings = 0;
  bool IsPlayer = false;  // whether it is the local player
  std::string ProviderUserPicUrl;
  int64_t PreviousEarnings = 0;  // only of the local player, before the last match
};

struct LeagueRanking {
  int32_t Promotion = 0, Demotion = 0;  // how many players move up and down
  std::vector<LeaguePlayerEntry> Entries;
};

// Prepares the ranking after a match for its animation: it starts as it was before the match, then the player
// climbs.
struct LeagueRankingAdapter {
  struct Adapted {
    std::vector<LeaguePlayerEntry> Entries;  // in the order before the match, but with current earnings
    int32_t NewPosition = 0, PreviousPosition = 0;
  };
  static Adapted AdaptRankingPrePlayerMatch(std::vector<LeaguePlayerEntry> entries,
                                            int32_t lastMatchLeaguePoints);

  // Moves the player from `fromRank` down past everybody who had as many points as the player before the
  // match, at most to `toRank`.
  static void MovePlayerToRank(std::vector<LeaguePlayerEntry>& entries, int32_t fromRank, int32_t toRank);
};

}  // namespace metagame
