#pragma once

#include "engine/core/json.h"

namespace metagame {
struct Club;
}

namespace backend {

class Database;

// What people have made of clubs: a row each in the database, which operators may edit at any time. A computed club has
// one while people are in it. As players, clubs change inside Services::Change.
class ClubRecords {
 public:
  explicit ClubRecords(Database& database) : _database(database) {}

  json::Value Find(const std::string& id) const;  // null: none
  std::vector<std::string> Ids() const;
  // What people choose a club by, without its members and who asks to be one.
  const metagame::Club& Head(const std::string& id) const;
  void Set(const std::string& id, json::Value club);  // null removes it

  void Save();      // what has changed
  void TakeBack();  // what has changed since the change began, also when it is saved
  void EndChange() { _before.clear(); }
  void EndCommit() { _uncommitted.clear(); }
  void ReadLost();   // as they were before what wasn't committed
  void ReadAgain();  // somebody else has changed them

 private:
  void Read(const std::string& id, std::string_view document);

  Database& _database;
  std::map<std::string, json::Value> _clubs;   // all of them
  std::map<std::string, json::Value> _before;  // of those that were changed
  std::set<std::string> _uncommitted;          // changed since the last commit
  mutable std::unordered_map<std::string, std::shared_ptr<const metagame::Club>>
      _heads;  // of those asked for
};

}  // namespace backend
