#include "metagame/social/metagame_leagues_client.h"

#include "engine/core/json.h"
#include "net/metagame/request_options.h"

namespace metagame {

core::Task<LeagueRanking> MetagameLeaguesClient::GetTopnLeague(std::optional<int32_t> timeout,
                                                               bool invalidate) {
  const auto cache = _leagueCache;  // this client may be gone when the answer comes
  if (cache->Ranking && !invalidate) co_return *cache->Ranking;
  cache->Ranking.reset();
  net::MetagameClientQueueRequestOptions options;
  if (timeout) options = net::kMayFail;  // a slow network is no reason to restart the game
  options.Timeout = timeout;
  const json::Value answer =
      co_await _queue->RequestAsync("metagame.leagueHandler.getTopnLeague", json::Object(), options);
  cache->Ranking = cache->ReadRanking(answer);
  co_return *cache->Ranking;
}

core::Task<MetagameLeaguesClient::Change> MetagameLeaguesClient::ChangeLeague() {
  const auto cache = _leagueCache;
  const auto bagCache = _bagCache;
  const json::Value answer = co_await _queue->RequestAsync("metagame.leagueHandler.changeLeague",
                                                           json::Object(), net::kRetryOrRestart);
  cache->UpdateCache(answer["playerLeague"]);
  Change change;
  const json::Value bags = answer["pendingChests"];
  if (bags.IsArray())
    for (const json::Value& bag : bags.Items())
      change.Bags.push_back(MetagameMatchBag::Read(static_cast<int32_t>(change.Bags.size()), bag));
  bagCache->UpdatePendingChests(bags);
  change.Ranking = cache->ReadRanking(answer);
  cache->Ranking.reset();
  change.League = cache->GetCurrentLeague();
  co_return change;
}

}  // namespace metagame
