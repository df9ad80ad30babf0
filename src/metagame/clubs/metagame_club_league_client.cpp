#include "metagame/clubs/metagame_club_league_client.h"

#include "engine/core/fields.h"
#include "net/metagame/request_options.h"

namespace metagame {
namespace {

struct RankingAnswer {
  std::vector<ClubLeagueRank> ranking;
};

}  // namespace
}  // namespace metagame

FIELDS(metagame::RankingAnswer, {"ranking", &R::ranking})

namespace metagame {

core::Task<MetagameClubLeagueClient::CycleStatus> MetagameClubLeagueClient::GetCycleStatus() {
  return net::ReadAnswer(
      _queue->RequestAsync("metagame.clubLeagueHandler.getCycleStatus", json::Object(), net::kClaim),
      [league = _clubLeagueCache, bags = _bagCache](const json::Value& answer) {
        CycleStatus result{{}, ClubLeagueCycleStatus::Read(answer)};
        const json::Value& pending = answer["pendingChests"];
        if (pending.IsArray())
          for (const json::Value& bag : pending.Items())
            result.PendingBags.push_back(
                MetagameMatchBag::Read(static_cast<int32_t>(result.PendingBags.size()), bag));
        league->ClubCycleUpdated(result.Status);
        bags->UpdatePendingChests(pending);
        return result;
      });
}

core::Task<std::vector<ClubMemberRank>> MetagameClubLeagueClient::GetLeagueContributions(std::string clubId) {
  return net::ReadAnswer(_queue->RequestAsync("metagame.clubLeagueHandler.getLeagueContributions",
                                              json::Object({{"clubId", clubId}}), net::kMayFail),
                         ClubMemberRank::ReadAll);
}

core::Task<std::vector<ClubLeagueRank>> MetagameClubLeagueClient::GetLeagueLeaderboard(
    std::string clubId, std::string ownClubId) {
  return net::ReadAnswer(_queue->RequestAsync("metagame.clubLeagueHandler.getLeagueLeaderboard",
                                              json::Object({{"clubId", clubId}}), net::kMayFail),
                         [league = _clubLeagueCache, ownClubId](const json::Value& answer) {
                           auto rows =
                               json::Read<RankingAnswer>(answer, json::Complete, "clubs' ranking").ranking;
                           const auto own = std::ranges::find(rows, ownClubId, &ClubLeagueRank::ClubId);
                           if (own != rows.end()) league->SetRank(own->Rank);
                           return rows;
                         });
}

}  // namespace metagame
