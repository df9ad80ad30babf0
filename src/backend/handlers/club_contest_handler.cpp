#include "backend/clubs/club_bags.h"
#include "backend/clubs/club_slam_day.h"
#include "backend/handlers/handlers.h"
#include "foundation/security/unique_id.h"
#include "metagame/model/metagame_config_collection.h"

namespace backend {

using foundation::TarrowCodes;
using metagame::Club;

namespace {

Club ClubOfAsker(const Request& request, Services& services) {
  if (auto club = Clubs(services).Of(request.Asker())) return std::move(*club);
  throw Refusal(TarrowCodes::NotFound, "you are in no club");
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
  const bool isMember = ClubIdOf(player) == club.Id;
  json::Value league = json::Object({{"notInLeagues", false},
                                     {"cycleChanged", isMember && LeagueNewsOf(contest, player)},
                                     {"earnings", own.points},
                                     {"rank", own.rank},
                                     {"division", contest.Division()},
                                     {"cycleStartedAt", Clock::ToText(contest.Week().start)},
                                     {"validUntil", Clock::ToText(contest.Week().End())}});
  if (isMember) league.Set("ineligible", !IsEligible(player, contest.Week().start, services));
  return league;
}

// The clubs' league, and which contest runs.
void AddClubContestHandler(Routes& routes, Services& services) {
  routes.Add("metagame.clubHandler.getClubCompetitionStatus", [&](const Request&) {
    const ContestWeek week = ContestWeek::At(services.clock.Now());
    const bool isLeague = week.kind == ContestKind::League;
    json::Value status = json::Object(
        {{"currentCompetitionType", isLeague ? "clubLeagues" : "clubSlam"},
         {"previousCompetitionType", isLeague ? "clubSlam" : "clubLeagues"},
         {"currentCompetitionEndTime", Clock::ToText(week.End())},
         {"currentCompetitionRewardEligibilityTime", Clock::ToText(LastEntry(week.start, services))}});
    if (!isLeague && ClubSlamDay::PointsPerGoal(services) > 0)
      status.Set("currentEvent", json::Object({{"endTime", Clock::ToText(week.End())},
                                               {"titleKey", "club_slam_court_football"},
                                               {"contentKey", "club_slam_court_football_description"}}));
    return status;
  });

  // Reports the last week's result to each player once, and gives the bags won.
  routes.Add("metagame.clubLeagueHandler.getCycleStatus", [&](const Request& request) {
    Player& player = request.Asker();
    const ClubContest contest(services, ContestKind::League, ClubOfAsker(request, services));
    const ClubContest::Result* const news = LeagueNewsOf(contest, player);
    json::Value change = json::Object({{"promoted", false}, {"demoted", false}});
    if (news) {
      change = json::Object({{"promoted", news->isPromoted},
                             {"demoted", news->isDemoted},
                             {"lastDivision", news->division},
                             {"newDivision", news->nextDivision}});
      ClaimLeagueResult(*news, player, services);
    }
    return json::Object({{"currentCycleStart", Clock::ToText(contest.Week().start)},
                         {"cycleChanged", news != nullptr},
                         {"notInLeagues", false},
                         {"ineligible", news && !IsEligible(player, news->week, services)},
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

  // Lists the members with the points that they won in both contests, sorted by those of the contest `by`.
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
