#pragma once

#include "engine/core/json.h"

namespace metagame {
struct Club;
}

namespace backend {

class Database;

// How a club does in a week of a contest, or has done.
struct ClubStanding {
  int64_t week = 0;  // 0: it hasn't played
  std::string division;
  int32_t group = 0, members = 0;
  int64_t points = 0;  // that people have won
};
// In the league's running week and the last one that is over, and in the slam's: see ClubContest.
using ClubStandings = std::array<std::array<ClubStanding, 2>, 2>;

// What people have made of clubs: a row each in the database, which operators may edit at any time. A computed club has
// one while people are in it. As players, clubs change inside Services::Change.
class ClubRecords {
 public:
  explicit ClubRecords(Database& database) : _database(database) {}

  json::Value Find(const std::string& id) const;  // null: none
  std::vector<std::string> Ids() const;
  // What people choose a club by, without its members and who asks to be one.
  const metagame::Club& Head(const std::string& id) const;
  // Of all clubs, by id.
  void ForEach(const std::function<void(const std::string& id, const ClubStandings&)>& act) const;
  void Set(const std::string& id, json::Value club);  // null removes it

  void Save();      // what has changed
  void TakeBack();  // what has changed since the change began, also when it is saved
  void EndChange() { _before.clear(); }
  void EndCommit() { _uncommitted.clear(); }
  void ReadLost();   // as they were before what wasn't committed
  void ReadAgain();  // somebody else has changed them

 private:
  struct Entry {
    json::Value document;
    // Once somebody has asked for it.
    mutable std::shared_ptr<const metagame::Club> head;
    mutable std::optional<ClubStandings> standings;
  };
  void Put(const std::string& id, json::Value document);  // null: there is none any more
  void Read(const std::string& id, std::string_view document);

  Database& _database;
  std::map<std::string, Entry> _clubs;         // all of them
  std::map<std::string, json::Value> _before;  // of those that were changed
  std::set<std::string> _uncommitted;          // changed since the last commit
};

}  // namespace backend
