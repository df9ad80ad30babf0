#include "backend/clubs/club_contest.h"
#include "backend/handlers/handlers.h"
#include "backend/wallet.h"
#include "foundation/security/unique_id.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/rewards/pack_reward.h"

namespace backend {

using foundation::TarrowCodes;
using metagame::Club;

namespace {

constexpr const char* kLeagueSeen = "clubLeagueSeen";  // the last week whose result the player knows

Club ClubOfAsker(const Request& request, Services& services) {
  if (auto club = Clubs(services).Of(request.Asker())) return std::move(*club);
  throw Refusal(TarrowCodes::NotFound, "you are in no club");
}

// Whether the club's last week was also this player's, and he hasn't heard of it.
bool IsNews(const std::optional<ClubContest::Result>& result, const Player& player, const char* seenKey) {
  const json::Value &seen = player.data[seenKey], &joined = player.data["clubJoinedAt"];
  return result && (!seen.IsNumber() || seen.Int() < result->week) && joined.IsNumber() &&
         joined.Int() < result->week + ContestWeek::kSeconds;
}

int64_t JoinedInTime(const Services& services) {  // this long before a week ends
  return std::chrono::duration_cast<std::chrono::seconds>(
             services.documents.Configs().ClubSlamConfig->CycleRewardsJoinedAtThreshold)
      .count();
}

}  // namespace

json::Value LeagueOf(const Club& club, const Player& player, Services& services) {
  if (club.Id.empty()) {
    const ContestWeek week = ContestWeek::Next(ContestKind::League, services.clock.Now());
    return json::Object({{"notInLeagues", true},
                         {"cycleChanged", false},
                         {"earnings", 0},
                         {"rank", 0},
                         {"cycleStartedAt", Clock::ToText(week.start)},
                         {"validUntil", Clock::ToText(week.End())}});
  }
  const ClubContest contest = ClubContest::SeenBy(player, services, ContestKind::League, club);
  const ClubContest::Row own = contest.RowOf(club.Id);
  return json::Object(
      {{"notInLeagues", false},
       {"cycleChanged", ClubIdOf(player) == club.Id && IsNews(contest.LastResult(), player, kLeagueSeen)},
       {"earnings", own.points},
       {"rank", own.rank},
       {"division", contest.Division()},
       {"cycleStartedAt", Clock::ToText(contest.Week().start)},
       {"validUntil", Clock::ToText(contest.Week().End())}});
}

// The clubs' league, and which contest runs.
void AddClubContestHandler(Routes& routes, Services& services) {
  routes.Add("metagame.clubHandler.getClubCompetitionStatus", [&](const Request&) {
    const ContestWeek week = ContestWeek::At(services.clock.Now());
    const bool isLeague = week.kind == ContestKind::League;
    return json::Object(
        {{"currentCompetitionType", isLeague ? "clubLeagues" : "clubSlam"},
         {"previousCompetitionType", isLeague ? "clubSlam" : "clubLeagues"},
         {"currentCompetitionEndTime", Clock::ToText(week.End())},
         {"currentCompetitionRewardEligibilityTime", Clock::ToText(week.End() - JoinedInTime(services))}});
  });

  // Tells once what the last week has brought, and gives its bags.
  routes.Add("metagame.clubLeagueHandler.getCycleStatus", [&](const Request& request) {
    Player& player = request.Asker();
    const ClubContest contest(services, ContestKind::League, ClubOfAsker(request, services));
    const auto& result = contest.LastResult();
    const bool isNews = IsNews(result, player, kLeagueSeen);
    const bool isIneligible = isNews && player.data["clubJoinedAt"].Int() >
                                            result->week + ContestWeek::kSeconds - JoinedInTime(services);
    json::Value change = json::Object({{"promoted", false}, {"demoted", false}});
    if (isNews) {
      player.data.Set(kLeagueSeen, result->week);
      change = json::Object({{"promoted", result->isPromoted},
                             {"demoted", result->isDemoted},
                             {"lastDivision", result->division},
                             {"newDivision", result->nextDivision}});
      const auto& league = *services.documents.Configs().ClubLeagueConfig;
      const auto* const won =
          league.GetClubLeagueDivisionSpec(result->division).Rewards.GetPositionsReward(result->rank);
      if (won && !isIneligible) {
        metagame::PackReward reward;
        reward.Chests = won->Chests;
        reward.ChestsTour = won->ChestTourId;
        Wallet(player).Grant(services, reward, "clubLeague");
      }
    }
    return json::Object({{"currentCycleStart", Clock::ToText(contest.Week().start)},
                         {"cycleChanged", isNews},
                         {"notInLeagues", false},
                         {"ineligible", isIneligible},
                         {"leagueChangeStatus", change},
                         {"pendingChests", player.data["chests"]["pendingChests"]}});
  });

  routes.Add("metagame.clubLeagueHandler.getLeagueLeaderboard", [&](const Request& request) {
    json::Value ranking = json::Array();
    const Club club = Clubs(services).At(request.parameters.Text("clubId"));
    const auto contest = ClubContest::SeenBy(request.Asker(), services, ContestKind::League, club);
    for (const ClubContest::Row& row : contest.Standings())
      ranking.Add(json::Object({{"clubId", row.id},
                                {"name", row.name},
                                {"badge", row.badge},
                                {"earnings", row.points},
                                {"rank", row.rank}}));
    return json::Object({{"ranking", ranking}});
  });

  // What the members have won for their club in both contests, by their rank in one.
  const auto contributions = [&services](const Request& request, ContestKind by) {
    Club club = Clubs(services).At(request.parameters.Text("clubId"));
    const auto contest = [&](ContestKind kind) {
      return ClubContest::SeenBy(request.Asker(), services, kind, club);
    };
    const ClubContest league = contest(ContestKind::League), slam = contest(ContestKind::Slam);
    const ClubContest& first = by == ContestKind::League ? league : slam;
    std::ranges::stable_sort(club.Members, std::greater(),
                             [&](const auto& member) { return first.PointsOf(member.Id); });
    json::Value rows = json::Array();
    for (const metagame::ClubMember& member : club.Members)
      rows.Add(json::Object({{"publicId", member.Id},
                             {"earnings", league.PointsOf(member.Id)},
                             {"slamPoints", slam.PointsOf(member.Id)},
                             {"rank", static_cast<int64_t>(rows.Size()) + 1}}));
    return json::Object({{"contributions", rows}});
  };
  routes.Add("metagame.clubLeagueHandler.getLeagueContributions",
             [=](const Request& request) { return contributions(request, ContestKind::League); });
  routes.Add("metagame.clubSlamHandler.getClubMembersContributions",
             [=](const Request& request) { return contributions(request, ContestKind::Slam); });

  for (const char* route :
       {"metagame.clubLeagueHandler.getClubLeaguePointsData", "metagame.leagueHandler.getLeaguePointsData"})
    routes.Add(route, [&](const Request&) {
      return json::Object({{"leaguePointsSpec", services.documents.Content("league_points")}});
    });
}

}  // namespace backend
