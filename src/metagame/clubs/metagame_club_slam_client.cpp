#include "metagame/clubs/metagame_club_slam_client.h"

#include "analytics/rudara_analytics.h"
#include "engine/core/json.h"
#include "net/metagame/request_options.h"

namespace metagame {

core::Task<> MetagameClubSlamClient::EquipLineup(int32_t position) {
  _lineupCache->EquipLineup(position);
  const auto queue = _queue;
  const json::Value wish = json::Object({{"position", position}});
  co_await queue->RequestAsync("metagame.clubSlamHandler.equipClubSlamLineupDeck", wish,
                               net::kRetryOrRestart);
}

core::Task<> MetagameClubSlamClient::EditLineupCharacter(int32_t position, std::string characterId) {
  _lineupCache->EquipCharacter(characterId, position);
  const auto analytics = _analytics;
  const json::Value wish = json::Object({{"position", position}, {"character", characterId}});
  co_await _queue->RequestAsync("metagame.clubSlamHandler.editClubSlamLineupCharacter", wish,
                                net::kRetryOrRestart);
  if (analytics) analytics->SelectedClubSlamCharacter(position);
}

core::Task<> MetagameClubSlamClient::CreateLineup() {
  const auto lineups = _lineupCache;
  lineups->UpdateNewLineup(co_await _queue->RequestAsync("metagame.clubSlamHandler.createClubSlamLineup",
                                                         json::Object(), net::kRetryOrRestart));
}

core::Task<> MetagameClubSlamClient::GetLineups() {
  const auto lineups = _lineupCache;
  const auto analytics = _analytics;
  if (!_clubCache->IsInAClub()) co_return;
  const json::Value answer =
      co_await _queue->RequestOffQueueAsync("metagame.clubSlamHandler.getClubSlamLineup");
  lineups->UpdateCache(answer);
  if (analytics && answer["automaticDeckCreation"] == json::Value(true))
    analytics->CreatedClubSlamDeck("AutomaticDeckCreation");
}

void MetagameClubSlamClient::RefreshCycle(bool markPreviousCycleAsSeen) {
  if (!*_isRefreshing && _clubCache->IsInAClub()) RefreshStatus(markPreviousCycleAsSeen).Forget();
}

core::Task<> MetagameClubSlamClient::RefreshStatus(bool markPreviousCycleAsSeen) {
  const auto cache = _clubSlamCache;
  const auto isRefreshing = _isRefreshing;
  *isRefreshing = true;
  json::Value answer;
  try {
    answer = co_await _queue->RequestAsync("metagame.clubSlamHandler.getClubSlamStatusForPlayer");
  } catch (...) {
    *isRefreshing = false;
    throw;
  }
  *isRefreshing = false;
  cache->UpdateCache(answer);
  if (markPreviousCycleAsSeen) cache->MarkPreviousCycleAsSeen();
}

core::Task<MetagameClubSlamClient::Rewards> MetagameClubSlamClient::ClaimRewards() {
  return net::ReadAnswer(
      _queue->RequestAsync("metagame.clubSlamHandler.claimRewards", json::Object(), net::kClaim),
      [](const json::Value& answer) {
        const json::Value& id = answer["bagId"];
        return Rewards{MetagameMatchBag::Read(id.IsNumber() ? static_cast<int32_t>(id.Int()) : 0,
                                              answer.At("rewardBag")),
                       MetagameBagPrize::Read(answer.At("openChestPayload"))};
      });
}

core::Task<std::vector<ClubMemberRank>> MetagameClubSlamClient::GetContributions(std::string clubId) {
  return net::ReadAnswer(_queue->RequestAsync("metagame.clubSlamHandler.getClubMembersContributions",
                                              json::Object({{"clubId", clubId}}), net::kMayFail),
                         ClubMemberRank::ReadAll);
}

core::Task<ClubSlamRankingData> MetagameClubSlamClient::GetGlobalRankingsData(std::string clubId) {
  return net::ReadAnswer(_queue->RequestAsync("metagame.clubSlamHandler.getGlobalRanking",
                                              json::Object({{"clubId", clubId}}), net::kMayFail),
                         ClubSlamRankingData::Read);
}

}  // namespace metagame
