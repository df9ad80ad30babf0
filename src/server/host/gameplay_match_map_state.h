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
  core::OrderedMap<int32_t, bool> _isOccupied;
};

}  // namespace server
