#pragma once

#include "engine/core/json.h"
#include "foundation/time/clock.h"
#include "metagame/caches/player_cache.h"
#include "metagame/model/leagues/league_info.h"

namespace metagame {

class MetagameLeaguesConfig;

// The player's weekly league, and the position in it.
class MetagamePlayerLeagueCache final : public MetagameCache<MetagamePlayerLeagueCache> {
 public:
  MetagamePlayerLeagueCache(std::shared_ptr<const MetagameLeaguesConfig> leaguesConfig,
                            std::shared_ptr<const foundation::IClock> clock,
                            std::shared_ptr<const IMetagamePlayerCacheReadonly> playerCache)
      : _leaguesConfig(std::move(leaguesConfig)),
        _clock(std::move(clock)),
        _playerCache(std::move(playerCache)) {}

  void UpdateCache(const json::Value& league);  // notifies even if `league` is null, which changes nothing

  const PlayerLeagueInfo& GetCurrentLeague() const { return _info; }
  const std::string& MaxLeagueType() const { return _maxLeagueType; }  // the highest ever reached
  int64_t LeagueSecondsLeft() const { return _info.ValidUntilUnixTimeSeconds - _clock->Now(); }
  bool LeagueExpired() const { return LeagueSecondsLeft() < 0; }

  // The player's position, and the one in the previous ranking.
  int32_t PlayerPreviousPosition() const { return _previousPosition; }
  int32_t PlayerCurrentPosition() const { return _currentPosition; }
  void UpdatePreviousPosition() { _previousPosition = _currentPosition; }

  // Reads an answer with the ranking, and takes the player's position from it.
  LeagueRanking ReadRanking(const json::Value& answer);

  std::optional<LeagueRanking> Ranking;  // the last one; nullopt if it is out of date

 private:
  const std::shared_ptr<const MetagameLeaguesConfig> _leaguesConfig;
  const std::shared_ptr<const foundation::IClock> _clock;
  const std::shared_ptr<const IMetagamePlayerCacheReadonly> _playerCache;
  PlayerLeagueInfo _info;
  std::string _maxLeagueType;
  int32_t _previousPosition = 0, _currentPosition = 0;
};

}  // namespace metagame
