#pragma once

#include "engine/core/event.h"
#include "engine/core/json.h"
#include "engine/core/ordered_map.h"

namespace server {

// Tracks which of the server's rooms are taken. The JSON maps each room's index to "ready" or "occupied".
// Rooms that have had no match yet are missing.
class GameplayMatchMapState : public core::Object {
 public:
  core::Event<> OnStart, OnFinish;

  void Start(int32_t roomIndex, const std::string& matchId);
  void Finish(int32_t roomIndex, const std::string& matchId);

  std::vector<int32_t> GetFreeIndexes() const;
  json::Value GetMapState() const;
  json::Value GetOccupiedMapState() const;  // the same, but all "occupied": keeps new matches away

 private:
  // The matches that run in each room. There may be two: after a crash, the back end doesn't know at first
  // which rooms are taken.
  core::OrderedMap<int32_t, std::set<std::string>> _matches;
};

}  // namespace server
