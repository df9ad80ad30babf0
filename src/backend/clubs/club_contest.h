#pragma once

#include "backend/clubs/clubs.h"

namespace backend {

// What clubs play for: in turn a week for the league and one for the slam, from Monday to Sunday (UTC).
enum class ContestKind : uint8_t { League, Slam };

struct ContestWeek {
  static constexpr int64_t kSeconds = 7 * 86'400;

  ContestKind kind = ContestKind::League;
  int64_t start = 0;  // Unix seconds

  int64_t End() const { return start + kSeconds; }
  static ContestWeek At(int64_t now);
  static ContestWeek Next(ContestKind kind, int64_t now);  // or the one that runs
};

// How many clubs play against each other, and how many of them go up and down.
struct ContestGroup {
  int32_t size = 0, promote = 0, demote = 0;
};

// How a club does in its group of such a contest. Its record has what its members have won. When the week is over, its
// rank decides about its next division and its members' bags.
class ClubContest {
 public:
  struct Row {
    std::string id, name, badge;
    int64_t points = 0;
    int32_t rank = 0;  // from 1
  };
  // Of the last week that is over.
  struct Result {
    int64_t week = 0, points = 0;  // that people have won
    int32_t group = 0, members = 0, rank = 0, groupSize = 0;
    std::string division, nextDivision, winnerName, winnerBadge;
    bool isPromoted = false, isDemoted = false;
  };
  struct Record {
    int64_t week = 0;  // 0: it hasn't begun
    std::string division;
    int32_t group = 0, members = 0;         // among those of its division, from 1; the most that it had
    std::map<std::string, int64_t> points;  // by member
    std::optional<Result> result;

    std::array<ClubStanding, 2> Standings() const;
  };
  static ClubStandings ReadStandings(const json::Value& club);  // as its record has them

  // Once somebody asks for a club in a running week, it gets its rivals.
  ClubContest(Services& services, ContestKind kind, metagame::Club club);
  // Rivals whom nobody plays are as strong as their group has them.
  static ClubContest SeenBy(const Player& viewer, Services& services, ContestKind kind,
                            const metagame::Club& club);

  const ContestWeek& Week() const { return _week; }
  const std::string& Division() const { return _club.Division; }
  int32_t Group() const { return _record.group; }
  std::vector<Row> Standings() const;                     // the best first
  Row RowOf(const std::string& clubId) const;             // of one in this group
  int32_t StepAt(int32_t rank, int32_t groupSize) const;  // where it leads: 1 a division up, −1 one down
  std::vector<Row> Everybody() const;                     // all clubs of the world, or as the last week ended
  const std::optional<Result>& LastResult() const { return _record.result; }
  int64_t PointsOf(const std::string& memberId) const;
  void Add(const std::string& memberId, int64_t points);  // nothing while there is no such contest

 private:
  struct Entrant {  // a club in which people are
    std::string id;
    int32_t group = 0, members = 0;
    int64_t points = 0;
  };
  void Settle();
  void Enter(int32_t people);
  void Save();
  ContestGroup Rules(const std::string& division) const;
  std::vector<Entrant> Entrants(int64_t week, const std::function<bool(const ClubStanding&)>& areMeant) const;
  int32_t StrengthBeside(const std::vector<Entrant>& entrants) const;
  Row RowOf(const Entrant& entrant, int64_t week, int64_t time, int32_t strength) const;
  Row Computed(int32_t number, int64_t week, int64_t time, int32_t strength) const;
  int64_t PointsOf(int32_t club, int32_t member, int64_t week, int64_t time) const;
  std::vector<Entrant> Rivals(int64_t week, const std::string& division, int32_t group) const;
  std::vector<Row> StandingsAt(int64_t week, int64_t time, const std::string& division, int32_t group) const;

  Services& _services;
  metagame::Club _club;
  const ContestWeek _week;
  Record _record;
  mutable std::optional<int32_t> _strength;  // of computed clubs in its group
};

// How clubs and their members read it; of no club: that it is in none. "cycleChanged" until the player has heard of it.
json::Value LeagueOf(const metagame::Club& club, const Player& player, Services& services);

}  // namespace backend
