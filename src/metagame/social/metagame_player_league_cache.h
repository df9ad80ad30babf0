#pragma once

#include "engine/core/json.h"
#include "foundation/time/clock.h"
#include "metagame/caches/player_cache.h"
#include "metagame/model/leagues/league_info.h"

namespace metagame {

class MetagameLeaguesConfig;

// The weekly league in which the player stands, and his place there.
class MetagamePlayerLeagueCache final : public MetagameCache<MetagamePlayerLeagueCache> {
 public:
  MetagamePlayerLeagueCache(std::shared_ptr<const MetagameLeaguesConfig> leaguesConfig,
                            std::shared_ptr<const foundation::IClock> clock,
                            std::shared_ptr<const IMetagamePlayerCacheReadonly> playerCache)
      : _leaguesConfig(std::move(leaguesConfig)),
        _clock(std::move(clock)),
        _playerCache(std::move(playerCache)) {}

  void UpdateCache(const json::Value& league);  // tells, also of null, which changes nothing else

  const PlayerLeagueInfo& GetCurrentLeague() const { return _info; }
  const std::string& MaxLeagueType() const { return _maxLeagueType; }  // the highest that he has reached
  int64_t LeagueSecondsLeft() const { return _info.ValidUntilUnixTimeSeconds - _clock->Now(); }
  bool LeagueExpired() const { return LeagueSecondsLeft() < 0; }

  // His place, and the one that he had when the ranking was read before.
  int32_t PlayerPreviousPosition() const { return _previousPosition; }
  int32_t PlayerCurrentPosition() const { return _currentPosition; }
  void UpdatePreviousPosition() { _previousPosition = _currentPosition; }

  // Takes his place from an answer with the ranking.
  LeagueRanking ReadRanking(const json::Value& answer);

  std::optional<LeagueRanking> Ranking;  // as read last; none: it has changed since

 private:
  const std::shared_ptr<const MetagameLeaguesConfig> _leaguesConfig;
  const std::shared_ptr<const foundation::IClock> _clock;
  const std::shared_ptr<const IMetagamePlayerCacheReadonly> _playerCache;
  PlayerLeagueInfo _info;
  std::string _maxLeagueType;
  int32_t _previousPosition = 0, _currentPosition = 0;
};

}  // namespace metagame
