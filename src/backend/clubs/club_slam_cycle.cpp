#include "backend/clubs/club_slam_cycle.h"

#include "metagame/model/metagame_config_collection.h"

namespace backend {

namespace {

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
       {"eligibleForRewards", CanClaimSlam(result, player, services)},
       {"rank", result.rank},
       {"podiumSize", result.groupSize},
       {"division", result.nextDivision},
       {"topClub", json::Object({{"clubName", result.winnerName}, {"clubBadge", result.winnerBadge}})}});
  if (json::Value rewards = RewardsAt(result.rank, result.division, services); !rewards.IsNull())
    cycle.Set("rewards", std::move(rewards));
  return cycle;
}

}  // namespace

bool CanClaimSlam(const ClubContest::Result& result, const Player& player, const Services& services) {
  const json::Value& claimed = player.data[kSlamClaimed];
  return IsEligible(player, result.week, services) && (!claimed.IsNumber() || claimed.Int() < result.week);
}

bool IsSlamRunning(const Services& services) {
  return services.clock.Now() >= ContestWeek::Next(ContestKind::Slam, services.clock.Now()).start;
}

json::Value SlamCycleOf(const metagame::Club* club, const Player& player, Services& services) {
  const ContestWeek week = ContestWeek::Next(ContestKind::Slam, services.clock.Now());
  const bool runs = club && IsSlamRunning(services);
  json::Value cycle = json::Object({{"division", ""},
                                    {"status", runs ? "running" : "nocycle"},
                                    {"startTime", Clock::ToText(week.start)},
                                    {"endTime", Clock::ToText(week.End())}});
  if (!club) return cycle;
  const ClubContest contest(services, ContestKind::Slam, *club);
  cycle.Set("division", contest.Division());
  if (const auto& result = contest.LastResult())
    cycle.Set("previousCycle", Describe(*result, player, services));
  if (!runs) return cycle;
  cycle.Set("cycleId", IdOf(week.start));
  cycle.Set("groupId", contest.Division());
  cycle.Set("eligibleToEarnPoints", IsEligible(player, week.start, services));
  cycle.Set("clubs", ClubsOf(contest, services));
  return cycle;
}

}  // namespace backend
