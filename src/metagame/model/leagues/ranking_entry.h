#pragma once

#include "metagame/model/player/player_online_status.h"

namespace json {
class Value;
}

namespace metagame {

ENUM(RankingType, int32_t, GlobalTrophies, GlobalGrandTour)

// A player in a ranking.
struct RankingEntry {
  int32_t Rank = 0, Trophies = 0;
  std::string Name;
  bool IsPlayer = false;  // whether it is the local player
  std::string PublicId, ProviderUserPicURL;
  PlayerOnlineStatus OnlineStatus = PlayerOnlineStatus::Offline;
  int32_t WinStreak = 0;

  static RankingEntry Read(const json::Value& data, std::string_view localPublicId);
  bool IsOnline() const { return metagame::IsOnline(OnlineStatus); }
};

struct LeaderboardData {
  std::vector<RankingEntry> Players;
  std::optional<RankingEntry> Self;  // the local player, even if not among the entries
};

}  // namespace metagame
