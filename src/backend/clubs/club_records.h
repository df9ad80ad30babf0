#pragma once

#include "engine/core/json.h"

namespace metagame {
struct Club;
}

namespace backend {

class Database;

// A club's week in a contest.
struct ClubWeek {
  int64_t week = 0;  // when it began (Unix time). 0: the club hasn't played
  std::string division;
  int32_t group = 0;    // in the division, from 1
  int32_t members = 0;  // the highest number of active ones so far
  int64_t missed = 0;   // sum over the members: seconds of the week before they joined
};
// A club's points in a running or finished week of a contest.
struct ClubStanding : ClubWeek {
  int64_t points = 0;  // won by real players
};
// By ContestKind; for each the running week, then the last one that is over. See ClubContest.
using ClubStandings = std::array<std::array<ClubStanding, 2>, 2>;

// What players have changed about clubs: a row each in the database, which operators may edit at any time. A
// club of the Population has a row while real players are in it. Like players, clubs change inside
// Services::Change.
class ClubRecords {
 public:
  explicit ClubRecords(Database& database) : _database(database) {}

  json::Value Find(const std::string& id) const;  // null: none
  std::vector<std::string> Ids() const;
  // Returns the club without its members and applications.
  const metagame::Club& Head(const std::string& id) const;
  // Calls `act` for each club, sorted by id.
  void ForEach(const std::function<void(const std::string& id, const ClubStandings&)>& act) const;
  void Set(const std::string& id, json::Value club);  // null removes it

  void Save();      // saves the clubs that have changed
  void RollBack();  // undoes the running change, even after Save
  void EndChange() { _before.clear(); }
  void EndCommit() { _uncommitted.clear(); }
  void ReloadUncommitted();  // after a commit has failed: restores the clubs that it would have saved
  void ReloadAll();          // after others have changed the database

 private:
  struct Entry {
    json::Value document;
    size_t hash = 0;  // of its text in the database; 0: unknown
    // Both are made when they are first needed.
    mutable std::shared_ptr<const metagame::Club> head;
    mutable std::optional<ClubStandings> standings;
  };
  void Put(const std::string& id, json::Value document);  // null removes it
  void Read(const std::string& id, std::string_view document);

  Database& _database;
  std::map<std::string, Entry> _clubs;         // all of them
  std::map<std::string, json::Value> _before;  // before the running change
  std::set<std::string> _uncommitted;          // changed since the last commit
};

}  // namespace backend
