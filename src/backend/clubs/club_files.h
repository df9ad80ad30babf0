#pragma once

#include "engine/core/json.h"

namespace backend {

// What people have made of clubs, one JSON file each, which operators may edit at any time. A computed club has one
// while people are in it. As players, clubs change inside Services::Change.
class ClubFiles {
 public:
  explicit ClubFiles(std::filesystem::path folder);

  json::Value Find(const std::string& id);  // null: none
  std::vector<std::string> Ids() const;
  void Set(const std::string& id, json::Value club);  // null removes it

  void Save();      // what has changed
  void TakeBack();  // what has changed since the change began, also when it is saved
  void EndChange() { _before.clear(); }

 private:
  struct Entry {
    json::Value data;
    std::filesystem::file_time_type written{};
  };
  std::filesystem::path File(const std::string& id) const { return _folder / (id + ".json"); }
  void Write(const std::string& id);

  const std::filesystem::path _folder;
  std::map<std::string, Entry> _clubs;
  std::map<std::string, json::Value> _before;  // of those that were changed
};

}  // namespace backend
