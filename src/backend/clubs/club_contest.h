#pragma once

#include "backend/clubs/clubs.h"

namespace backend {

// What clubs play for: a week for the league and one for the slam in turn, from Monday to Sunday (UTC).
enum class ContestKind : uint8_t { League, Slam };

struct ContestWeek {
  static constexpr int64_t kSeconds = 7 * 86'400;

  ContestKind kind = ContestKind::League;
  int64_t start = 0;  // Unix seconds

  int64_t End() const { return start + kSeconds; }
  static ContestWeek At(int64_t now);
  static ContestWeek Next(ContestKind kind, int64_t now);  // returns the running week if it is of this kind
};

// How many clubs play against each other, and how many of them go up and down.
struct ContestGroup {
  int32_t size = 0, promote = 0, demote = 0;
};

// How a club does in its group of a contest. The club's record has the points that its members have won. When
// the week is over, the rank decides the club's next division and its members' bags.
class ClubContest {
 public:
  struct Row {
    std::string id, name, badge;
    int64_t points = 0;
    int32_t rank = 0;  // from 1
  };
  // How the last week ended.
  struct Result : ClubStanding {
    int32_t rank = 0, groupSize = 0;
    std::string nextDivision, winnerName, winnerBadge;
    bool isPromoted = false, isDemoted = false;
  };
  struct Record : ClubWeek {
    std::map<std::string, int64_t> points;  // by member
    std::optional<Result> result;

    std::array<ClubStanding, 2> Standings() const;
  };
  static ClubStandings ReadStandings(const json::Value& club);  // from the club's record

  // Settles the last week of the club and its group if it is over. In a running week, enters the club into a
  // group if any of its members still play.
  ClubContest(Services& services, ContestKind kind, metagame::Club club);
  // Returns the contest as the viewer sees it for this club. A club of the Population that fills the viewer's
  // own group is taken from that group, so that it has the same points everywhere.
  static ClubContest SeenBy(const Player& viewer, Services& services, ContestKind kind,
                            const metagame::Club& club);

  const ContestWeek& Week() const { return _week; }
  const std::string& Division() const { return _club.Division; }
  int32_t Group() const { return _record.group; }
  std::vector<Row> Standings() const;          // the best first
  Row RowOf(const std::string& clubId) const;  // of a club in this group
  int32_t DivisionStepAt(int32_t rank,
                         int32_t groupSize) const;  // 1: the rank leads a division up, −1: one down
  std::vector<Row> AllClubs() const;  // all clubs of the game; between two weeks, as the last week ended
  const std::optional<Result>& LastResult() const { return _record.result; }
  int64_t PointsOf(const std::string& memberId) const;
  void Add(const std::string& memberId, int64_t points);  // no-op while no contest of this kind runs

 private:
  struct Entrant : ClubStanding {  // a club that real players are in
    std::string id;
  };
  bool IsPlayed() const;
  void Load();
  void Settle();
  void Enter(int32_t people);
  void Save(const std::string& clubId, const std::string& division, const Record& record);
  ContestGroup Rules(const std::string& division) const;
  std::vector<Entrant> Entrants(int64_t week, const std::function<bool(const ClubStanding&)>& areMeant) const;
  int32_t StrengthBeside(std::vector<Entrant> rivals, int64_t week, int64_t time) const;
  Row RowOf(const Entrant& entrant, int64_t week, int64_t time, int32_t strength) const;
  Row Computed(int32_t number, int64_t week, int64_t time, int32_t strength) const;
  int64_t PointsOf(int32_t club, int32_t member, int64_t week, int64_t time) const;
  std::vector<Entrant> EntrantsOf(int64_t week) const;
  std::vector<Entrant> Rivals(int64_t week, const std::string& division, int32_t group) const;
  std::vector<Row> StandingsAt(int64_t week, int64_t time, const std::string& division, int32_t group) const;

  Services& _services;
  metagame::Club _club;
  const ContestWeek _week;
  Record _record;
  mutable std::optional<int32_t> _strength;  // how many members score for each club of the Population
};

// Describes a club's league for clients. A club without id means that the player is in none. "cycleChanged"
// is set until the player has heard of a new week.
json::Value LeagueOf(const metagame::Club& club, const Player& player, Services& services);

}  // namespace backend
