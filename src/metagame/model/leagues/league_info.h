#pragma once

#include "engine/core/ordered_map.h"

namespace metagame {

// Match bags for the places from Start to End.
struct LeagueRewardInfo {
  int32_t Start = 0, End = 0;
  std::string ChestTourId;
  core::OrderedMap<std::string, int32_t> Chests;  // by subtype
};

// By place, for leagues of players and of clubs.
struct LeagueRewardsInfo : std::vector<LeagueRewardInfo> {
  using vector::vector;

  const LeagueRewardInfo* GetPositionsReward(int32_t position) const;  // null: none; of several the last
};

// A weekly league.
struct LeagueInfoHolder {
  int32_t FullLeagueSize = 0, Difficulty = 0;
  float RewardMultiplier = 1;  // of what matches give
  std::string Type, NameKey;
  LeagueRewardsInfo RewardInfos;

  int32_t RewardBonusPercentage() const;
};

// The league in which the player stands.
struct PlayerLeagueInfo {
  std::string LeagueId, Type, NameKey;
  int64_t ValidUntilUnixTimeSeconds = 0;
};

struct LeaguePlayerEntry {
  std::string PublicId, Name;
  int32_t Rank = 0;  // from 1
  int64_t Earnings = 0;
  bool IsPlayer = false;  // the local one
  std::string ProviderUserPicUrl;
  int64_t PreviousEarnings = 0;  // the local player's, before his last match
};

struct LeagueRanking {
  int32_t Promotion = 0, Demotion = 0;  // how many places go up and down
  std::vector<LeaguePlayerEntry> Entries;
};

// Shows how a match has changed the ranking: as it stood before, then the player climbs.
struct LeagueRankingAdapter {
  struct Adapted {
    std::vector<LeaguePlayerEntry> Entries;  // in their order before the match, with the earnings of now
    int32_t NewPosition = 0, PreviousPosition = 0;
  };
  static Adapted AdaptRankingPrePlayerMatch(std::vector<LeaguePlayerEntry> entries,
                                            int32_t lastMatchLeaguePoints);

  // Moves the player below those who had as much as he before the match, at most to a rank.
  static void MovePlayerToRank(std::vector<LeaguePlayerEntry>& entries, int32_t fromRank, int32_t toRank);
};

}  // namespace metagame
