#pragma once

#include "metagame/caches/metagame_cache.h"

namespace foundation {
class IClock;
}
namespace json {
class Value;
}

namespace metagame {

struct MetagameClubLeagueConfig;

// A club's standing in its league. Times are Unix seconds.
struct ClubLeague {
  bool IsInLeague = false;
  int64_t Earnings = 0;  // league points of this cycle
  int32_t Rank = 0;      // in its division
  std::string Division;
  int64_t CycleStartedAtUnixTime = 0, ValidUntilUnixTime = 0;

  static ClubLeague Read(const json::Value& data);
};

// What became of the club at the end of a cycle. The back end says it only once.
struct ClubLeagueCycleStatus {
  struct LeagueChangeStatus {
    bool Promoted = false, Demoted = false;
    std::string LastDivision, NewDivision;
  };
  int64_t CurrentCycleStartUnixTime = 0;
  bool CycleChanged = false, NotInLeagues = false;
  bool Ineligible = false;  // the player joined too late for rewards
  LeagueChangeStatus ChangeStatus;

  static ClubLeagueCycleStatus Read(const json::Value& data);
};

// A row of a division's ranking.
struct ClubLeagueRank {
  std::string ClubId, Name, Badge;
  int64_t Earnings = 0;
  int32_t Rank = 0;
};

// What a member has contributed to the club in this cycle.
struct ClubMemberRank {
  std::string PublicID;
  int64_t Earnings = 0, SlamPoints = 0;  // for the league, and for the slam
  int32_t Rank = 0;

  static std::vector<ClubMemberRank> ReadAll(const json::Value& answer);
};

// The league of the player's club.
class MetagameClubLeagueCache final : public MetagameCache<MetagameClubLeagueCache> {
 public:
  MetagameClubLeagueCache(std::shared_ptr<const MetagameClubLeagueConfig> clubLeagueConfig,
                          std::shared_ptr<const foundation::IClock> clock)
      : _clubLeagueConfig(std::move(clubLeagueConfig)), _clock(std::move(clock)) {}

  // Also updates ChangedCycle() and IsPlayerIneligibleForRewards().
  void UpdateCache(const json::Value& league);
  void UpdateClubLeague(ClubLeague league);

  const ClubLeague* CurrentLeague() const { return _league ? &*_league : nullptr; }  // null until it is known
  int64_t LeagueSecondsLeft() const;
  bool ChangedCycle() const { return _changedCycle; }  // a cycle has ended, and the player must still be told
  bool IsPlayerIneligibleForRewards() const { return _isIneligible; }

  // These don't notify observers.
  void ClubCycleUpdated(const ClubLeagueCycleStatus& status);
  void SetRank(int32_t rank) {
    if (_league) _league->Rank = rank;
  }

 private:
  const std::shared_ptr<const MetagameClubLeagueConfig> _clubLeagueConfig;
  const std::shared_ptr<const foundation::IClock> _clock;
  std::optional<ClubLeague> _league;
  bool _changedCycle = false, _isIneligible = false;
};

}  // namespace metagame
