#pragma once

#include "metagame/caches/i_trophy_road_cache.h"
#include "metagame/caches/player_cache.h"
#include "metagame/model/asset.h"
#include "net/metagame/request_lanes.h"

namespace configuration {
class IRuntimeConfiguration;
}
namespace foundation {
class IClock;
}

namespace metagame {

class MetagameTourConfigs;

struct BattleLogItem {
  std::string Id;
  int32_t Level = 0;

  int32_t DisplayLevel() const { return Level + 1; }
};

struct BattleLogBooster {
  std::string Id;
  int32_t AmountAvailable = 0, AmountConsumed = 0;
};

struct BattleLogSignatureMove {
  std::string Id;
  int32_t Level = 0;
};

struct BattleLogPlayerClub {
  std::string Name, Badge, Division;
};

// One player of a match, with the rewards.
struct BattleLogPlayer {
  std::string Id, Name, TourId;
  int32_t VipTier = 0, Trophies = 0;
  std::vector<BattleLogItem> Deck;
  std::vector<BattleLogBooster> Boosters;
  BattleLogSignatureMove SignatureMove;
  std::optional<BattleLogPlayerClub> Club;  // nullopt if the player was in none
  int32_t CoinsReward = 0, TrophiesReward = 0;
  bool IsGrandTourMatch = false, IsStarChampion = false;
  bool IsOnGrandTour = false;  // follows from the trophies
};

// A match from the local player's point of view.
struct BattleLogEntry {
  std::string MatchReplayUrl, MatchId, CreatedAt;
  int32_t TourNumber = 0;  // 0 if the tour is unknown
  bool Victory = false, IsForfeit = false;
  int32_t PlayerTeamScore = 0, OpponentTeamScore = 0;
  BattleLogPlayer Player, Opponent;
  std::string TournamentId;
  Asset TournamentCustomization;
  bool IsBossMode = false;  // against a giant

  bool IsTournament() const;
  bool IsClubSlam() const;
};

// The player's last matches.
class MetagameBattleLogCache final : public MetagameCache<MetagameBattleLogCache> {
 public:
  struct Services {
    std::shared_ptr<const foundation::IClock> Clock;
    std::shared_ptr<const IMetagamePlayerCacheReadonly> PlayerCache;
    std::shared_ptr<const ITrophyRoadCache> TrophyRoadCache;  // null: nobody is on the grand tour
    std::shared_ptr<const MetagameTourConfigs> TourConfig;
    std::shared_ptr<const configuration::IRuntimeConfiguration> Configuration;
  };

  explicit MetagameBattleLogCache(Services services) : _services(std::move(services)) {}

  const std::vector<BattleLogEntry>& GetHistory() const { return _battleHistory; }
  bool Expired() const;
  void UpdateCache(const json::Value& answer);  // doesn't notify; after an error nothing has changed

 private:
  const Services _services;
  std::vector<BattleLogEntry> _battleHistory;
  std::optional<int64_t> _lastUpdate;
};

class MetagameBattleLogClient {
 public:
  MetagameBattleLogClient(std::shared_ptr<net::IMetagameClientQueue> queue,
                          std::shared_ptr<MetagameBattleLogCache> battleLogCache)
      : _queue(std::move(queue)), _battleLogCache(std::move(battleLogCache)) {}

  // Asks the back end at most every half minute.
  core::Task<std::vector<BattleLogEntry>> GetBattleLogs(core::CancelToken token = {});

 private:
  const std::shared_ptr<net::IMetagameClientQueue> _queue;
  const std::shared_ptr<MetagameBattleLogCache> _battleLogCache;
};

}  // namespace metagame
