#include "metagame/social/metagame_player_league_cache.h"

#include "engine/core/fields.h"
#include "metagame/model/leagues/league_utils.h"
#include "metagame/model/leagues/metagame_leagues_config.h"

namespace metagame {

struct PlayerLeague {
  std::string leaderboardId, type, maxLeagueType;
  core::DateTime validUntil;
  int32_t rank = 0;
};
struct RankingAnswer {
  std::vector<LeaguePlayerEntry> players;
  int32_t up = 0, down = 0;
};

}  // namespace metagame

using json::Optional;

FIELDS(metagame::PlayerLeague, {"leaderboardId", &R::leaderboardId}, {"type", &R::type},
       {"maxLeagueType", &R::maxLeagueType, Optional}, {"validUntil", &R::validUntil}, {"rank", &R::rank})
FIELDS(metagame::LeaguePlayerEntry, {"publicId", &R::PublicId}, {"earnings", &R::Earnings},
       {"rank", &R::Rank}, {"name", &R::Name}, {"providerUserPicURL", &R::ProviderUserPicUrl, Optional})
FIELDS(metagame::RankingAnswer, {"players", &R::players, Optional}, {"up", &R::up}, {"down", &R::down})

namespace metagame {

void MetagamePlayerLeagueCache::UpdateCache(const json::Value& league) {
  if (!league.IsNull()) {
    const auto data = json::Read<PlayerLeague>(league, json::Complete, "league");
    const std::string type(LeagueUtils::MapToNewLeagueIfNeeded(data.type));
    _info = {data.leaderboardId, type, _leaguesConfig->GetLeagueInfo(type).NameKey,
             data.validUntil.ToUtc().UnixSeconds()};
    _maxLeagueType = data.maxLeagueType.empty()
                         ? type
                         : std::string(LeagueUtils::MapToNewLeagueIfNeeded(data.maxLeagueType));
    _previousPosition = _currentPosition = data.rank;
  }
  NotifyObservers();
}

LeagueRanking MetagamePlayerLeagueCache::ReadRanking(const json::Value& answer) {
  auto data = json::Read<RankingAnswer>(answer, json::Complete, "league ranking");
  for (LeaguePlayerEntry& entry : data.players) {
    entry.IsPlayer = entry.PublicId == _playerCache->PublicId();
    if (entry.IsPlayer) _previousPosition = std::exchange(_currentPosition, entry.Rank);
  }
  return {data.up, data.down, std::move(data.players)};
}

}  // namespace metagame
