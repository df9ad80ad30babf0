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

// How a club does in its group of such a contest. Its file has what its members have won. When the week is over, its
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
    int64_t week = 0, points = 0;
    int32_t rank = 0, groupSize = 0;
    std::string division, nextDivision, winnerName, winnerBadge;
    bool isPromoted = false, isDemoted = false;
  };

  ClubContest(Services& services, ContestKind kind, metagame::Club club);

  const ContestWeek& Week() const { return _week; }
  const std::string& Division() const { return _club.Division; }
  std::vector<Row> Standings() const {
    return StandingsAt(_week.start, _services.clock.Now());
  }  // the best first
  Row Own() const;
  std::vector<Row> Everybody() const;  // all clubs of the world
  const std::optional<Result>& LastResult() const { return _result; }
  int64_t PointsOf(const std::string& memberId) const;
  void Add(const std::string& memberId, int64_t points);  // nothing while there is no such contest

 private:
  void Settle();
  void Save();
  Row Computed(int32_t number, int64_t week, int64_t time) const;
  int64_t PeoplesPoints(const std::string& id, int64_t week) const;
  std::vector<Row> Founded(int64_t week, const std::string* division) const;  // null: of all divisions
  std::vector<Row> StandingsAt(int64_t week, int64_t time) const;

  Services& _services;
  metagame::Club _club;
  const ContestWeek _week;
  int64_t _pointsWeek = 0;  // in which these were won
  std::map<std::string, int64_t> _points;
  std::optional<Result> _result;
};

// How clubs and their members read it; of no club: that it is in none. "cycleChanged" until the player has heard of it.
json::Value LeagueOf(const metagame::Club& club, const Player& player, Services& services);

}  // namespace backend
