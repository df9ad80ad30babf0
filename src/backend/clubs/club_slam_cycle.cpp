#include "backend/clubs/club_slam_cycle.h"

#include "backend/clubs/club_bags.h"
#include "backend/clubs/club_slam_day.h"

namespace backend {

namespace {

std::string IdOf(int64_t week) { return "slam-" + std::to_string(week); }
std::string GroupIdOf(const std::string& division, int32_t group) {
  return division + "-" + std::to_string(group);
}

json::Value RewardsAt(int32_t rank, const std::string& division, const Services& services) {
  const SlamBag bag = SlamBagAt(rank, division, services);
  return json::Object({{"rank", rank}, {"tourID", bag.tourId}, {"chests", json::Object({{bag.type, 1}})}});
}

json::Value ClubsOf(const ClubContest& contest, const Services& services) {
  const std::vector<ClubContest::Row> rows = contest.Standings();
  json::Value clubs = json::Array();
  for (const ClubContest::Row& row : rows) {
    const int32_t step = contest.DivisionStepAt(row.rank, static_cast<int32_t>(rows.size()));
    clubs.Add(json::Object({{"id", row.id},
                            {"name", row.name},
                            {"badge", row.badge},
                            {"slamPoints", row.points},
                            {"order", row.rank},
                            {"rank", row.rank},
                            {"deleted", false},
                            {"result", step > 0   ? "promoted"
                                       : step < 0 ? "demoted"
                                                  : "remain"},
                            {"rewards", RewardsAt(row.rank, contest.Division(), services)}}));
  }
  return clubs;
}

// Players who have taken their bag may load the result again. Without "rewards", games then show no bag.
json::Value Describe(const ClubContest::Result& result, const Player& player, const Services& services) {
  json::Value cycle = json::Object(
      {{"result", result.isPromoted  ? "promoted"
                  : result.isDemoted ? "demoted"
                                     : "remain"},
       {"cycleId", IdOf(result.week)},
       {"groupId", GroupIdOf(result.division, result.group)},
       {"eligibleForRewards", IsEligible(player, result.week, services)},
       {"rank", result.rank},
       {"podiumSize", result.groupSize},
       {"division", result.division},
       {"topClub", json::Object({{"clubName", result.winnerName}, {"clubBadge", result.winnerBadge}})}});
  if (!HasTakenSlamBag(player, result))
    cycle.Set("rewards", RewardsAt(result.rank, result.division, services));
  return cycle;
}

}  // namespace

bool MayEarnSlamPoints(const Player& player, const Services& services) {
  return IsEligible(player, ContestWeek::Next(ContestKind::Slam, services.clock.Now()).start, services);
}

bool IsSlamRunning(const Services& services) {
  return services.clock.Now() >= ContestWeek::Next(ContestKind::Slam, services.clock.Now()).start;
}

json::Value SlamCycleOf(const metagame::Club* club, const Player& player, Services& services) {
  const ContestWeek week = ContestWeek::Next(ContestKind::Slam, services.clock.Now());
  const bool runs = club && IsSlamRunning(services);
  json::Value cycle = json::Object({{"division", ""},
                                    {"status", runs ? "running" : "nocycle"},
                                    {"isFootballEvent", ClubSlamDay::PointsPerGoal(services) > 0},
                                    {"startTime", Clock::ToText(week.start)},
                                    {"endTime", Clock::ToText(week.End())}});
  if (!club) return cycle;
  const ClubContest contest = ClubContest::SeenBy(player, services, ContestKind::Slam, *club);
  cycle.Set("division", contest.Division());
  // A club that didn't play the last slam still has the result of an earlier one, which is no news.
  if (const auto& result = contest.LastResult();
      result && result->week == week.start - 2 * ContestWeek::kSeconds && ClubIdOf(player) == club->Id &&
      HasTakenPart(player, *result))
    cycle.Set("previousCycle", Describe(*result, player, services));
  if (!runs) return cycle;
  cycle.Set("cycleId", IdOf(week.start));
  cycle.Set("groupId", GroupIdOf(contest.Division(), contest.Group()));
  cycle.Set("eligibleToEarnPoints", MayEarnSlamPoints(player, services));
  cycle.Set("clubs", ClubsOf(contest, services));
  return cycle;
}

}  // namespace backend
