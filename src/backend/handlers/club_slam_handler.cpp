#include "backend/bags.h"
#include "backend/clubs/club_contest.h"
#include "backend/clubs/club_slam_day.h"
#include "backend/handlers/handlers.h"
#include "metagame/model/metagame_config_collection.h"

namespace backend {

using foundation::TarrowCodes;
using metagame::Club;

namespace {

constexpr const char* kClaimed = "clubSlamClaimed";  // the last week whose bag the player has got

std::string IdOf(int64_t week) { return "slam-" + std::to_string(week); }

// What a place in a group brings; null: nothing.
json::Value RewardsAt(int32_t rank, const std::string& division, const Services& services) {
  const auto* const won = services.documents.Configs()
                              .ClubLeagueConfig->GetClubLeagueDivisionSpec(division)
                              .Rewards.GetPositionsReward(rank);
  if (!won) return {};
  json::Value chests = json::Object();
  for (const auto& [type, count] : won->Chests) chests.Set(type, count);
  return json::Object({{"rank", rank}, {"tourID", won->ChestTourId}, {"chests", chests}});
}

// Whether the player was in the club early enough for the rewards of a week.
bool IsEligible(const Player& player, int64_t week, const Services& services) {
  const auto threshold = std::chrono::duration_cast<std::chrono::seconds>(
      services.documents.Configs().ClubSlamConfig->CycleRewardsJoinedAtThreshold);
  const json::Value& joined = player.data["clubJoinedAt"];
  return joined.IsNumber() && joined.Int() <= week + ContestWeek::kSeconds - threshold.count();
}

bool CanClaim(const ClubContest::Result& result, const Player& player, const Services& services) {
  const json::Value& claimed = player.data[kClaimed];
  return IsEligible(player, result.week, services) && (!claimed.IsNumber() || claimed.Int() < result.week);
}

json::Value ClubsOf(const ClubContest& contest, const Services& services) {
  const auto& spec =
      services.documents.Configs().ClubLeagueConfig->GetClubLeagueDivisionSpec(contest.Division());
  const std::vector<ClubContest::Row> rows = contest.Standings();
  json::Value clubs = json::Array();
  for (const ClubContest::Row& row : rows) {
    json::Value club =
        json::Object({{"id", row.id},
                      {"name", row.name},
                      {"badge", row.badge},
                      {"slamPoints", row.points},
                      {"order", row.rank},
                      {"rank", row.rank},
                      {"deleted", false},
                      {"result", row.rank <= spec.PromoteRegion                    ? "promoted"
                                 : row.rank > std::ssize(rows) - spec.DemoteRegion ? "demoted"
                                                                                   : "remain"}});
    if (json::Value rewards = RewardsAt(row.rank, contest.Division(), services); !rewards.IsNull())
      club.Set("rewards", std::move(rewards));
    clubs.Add(std::move(club));
  }
  return clubs;
}

json::Value Describe(const ClubContest::Result& result, const Player& player, const Services& services) {
  json::Value cycle = json::Object(
      {{"result", result.isPromoted  ? "promoted"
                  : result.isDemoted ? "demoted"
                                     : "remain"},
       {"cycleId", IdOf(result.week)},
       {"groupId", result.division},
       {"eligibleForRewards", CanClaim(result, player, services)},
       {"rank", result.rank},
       {"podiumSize", result.groupSize},
       {"division", result.nextDivision},
       {"topClub", json::Object({{"clubName", result.winnerName}, {"clubBadge", result.winnerBadge}})}});
  if (json::Value rewards = RewardsAt(result.rank, result.division, services); !rewards.IsNull())
    cycle.Set("rewards", std::move(rewards));
  return cycle;
}

json::Value StatusOf(Player& player, Services& services) {
  const auto club = Clubs(services).Of(player);
  const ContestWeek week = ContestWeek::Next(ContestKind::Slam, services.clock.Now());
  const bool runs = club && services.clock.Now() >= week.start;
  json::Value information = json::Object({{"division", ""},
                                          {"status", runs ? "running" : "nocycle"},
                                          {"startTime", Clock::ToText(week.start)},
                                          {"endTime", Clock::ToText(week.End())}});
  if (!club) return json::Object({{"cycleInformation", information}});
  const ClubContest contest(services, ContestKind::Slam, *club);
  information.Set("division", contest.Division());
  if (const auto& result = contest.LastResult())
    information.Set("previousCycle", Describe(*result, player, services));
  if (!runs) return json::Object({{"cycleInformation", information}});
  information.Set("cycleId", IdOf(week.start));
  information.Set("groupId", contest.Division());
  information.Set("eligibleToEarnPoints", IsEligible(player, week.start, services));
  information.Set("clubs", ClubsOf(contest, services));
  const ClubSlamDay today(services, player);
  return json::Object({{"cycleInformation", information},
                       {"playabilityInformation", json::Object({{"cooldownUntil", Clock::ToText(today.End())},
                                                                {"courts", today.Courts()},
                                                                {"decks", today.Lineups()}})}});
}

}  // namespace

// The clubs' slam.
void AddClubSlamHandler(Routes& routes, Services& services) {
  routes.Add("metagame.clubSlamHandler.getClubSlamStatusForPlayer",
             [&](const Request& request) { return StatusOf(request.Asker(), services); });

  routes.Add("metagame.clubSlamHandler.getClubSlamLineup", [&](const Request& request) {
    return json::Object({{"playerDecks", ClubSlamDay(services, request.Asker()).Lineups()}});
  });
  routes.Add("metagame.clubSlamHandler.createClubSlamLineup", [&](const Request& request) {
    return json::Object({{"playerDeck", ClubSlamDay(services, request.Asker()).AddLineup()}});
  });
  const auto position = [](const Request& request) { return request.parameters.Int("position"); };
  routes.Add("metagame.clubSlamHandler.equipClubSlamLineupDeck",
             [&services, position](const Request& request) {
               ClubSlamDay(services, request.Asker()).Equip(position(request));
               return json::Object();
             });
  routes.Add("metagame.clubSlamHandler.editClubSlamLineupCharacter",
             [&services, position](const Request& request) {
               ClubSlamDay(services, request.Asker())
                   .SetCharacter(position(request), request.parameters.Text("character"));
               return json::Object();
             });

  routes.Add("metagame.clubSlamHandler.claimRewards", [&](const Request& request) {
    Player& player = request.Asker();
    const auto club = Clubs(services).Of(player);
    if (!club) throw Refusal(TarrowCodes::Forbidden, "you are in no club");
    const ClubContest contest(services, ContestKind::Slam, *club);
    const auto& result = contest.LastResult();
    const auto* const won = result ? services.documents.Configs()
                                         .ClubLeagueConfig->GetClubLeagueDivisionSpec(result->division)
                                         .Rewards.GetPositionsReward(result->rank)
                                   : nullptr;
    if (!won || won->Chests.empty() || !CanClaim(*result, player, services))
      throw Refusal(TarrowCodes::Forbidden, "there is nothing to claim");
    player.data.Set(kClaimed, result->week);
    const json::Value bag = json::Object({{"occupied", true},
                                          {"subType", won->Chests.begin()->first},
                                          {"tour", won->ChestTourId},
                                          {"isNew", true},
                                          {"speedUpCount", 0},
                                          {"todaySpeedUpCount", 0}});
    return json::Object(
        {{"bagId", 0},
         {"rewardBag", bag},
         {"openChestPayload", OpenBag(player, services, metagame::MetagameMatchBag::Read(0, bag))}});
  });

  // The whole world by its points of this week.
  routes.Add("metagame.clubSlamHandler.getGlobalRanking", [&](const Request& request) {
    constexpr size_t leaders = 100, around = 5;
    const Club club = Clubs(services).At(request.parameters.Text("clubId"));
    const std::vector<ClubContest::Row> rows = ClubContest(services, ContestKind::Slam, club).Everybody();
    const auto own =
        static_cast<size_t>(std::ranges::find(rows, club.Id, &ClubContest::Row::id) - rows.begin());
    const auto list = [&](size_t from, size_t to) {
      json::Value list = json::Array();
      for (size_t i = from; i < std::min(to, rows.size()); ++i)
        list.Add(json::Object({{"clubId", rows[i].id},
                               {"clubName", rows[i].name},
                               {"clubBadge", rows[i].badge},
                               {"slamPoints", rows[i].points},
                               {"rank", rows[i].rank}}));
      return list;
    };
    const size_t from = own < leaders ? leaders : std::max(own - around, leaders);
    return json::Object(
        {{"globalRanking",
          json::Object({{"leaders", list(0, leaders)},
                        {"aroundClub", own < leaders ? json::Array() : list(from, own + around + 1)},
                        {"positionsBetween", static_cast<int64_t>(from - leaders)}})}});
  });
}

}  // namespace backend
