#pragma once

#include "engine/core/event.h"
#include "engine/core/json.h"
#include "engine/core/ordered_map.h"

namespace server {

// Which of the server's rooms are taken: "ready" or "occupied" by the room's index. A room is known from its
// first match on.
class GameplayMatchMapState : public core::Object {
 public:
  core::Event<> OnStart, OnFinish;

  void Start(int32_t roomIndex, const std::string& matchId);
  void Finish(int32_t roomIndex, const std::string& matchId);

  std::vector<int32_t> GetFreeIndexes() const;
  json::Value GetMapState() const;
  json::Value GetOccupiedMapState() const;  // the same rooms, none of them free

 private:
  core::OrderedMap<int32_t, bool> _isOccupied;
};

}  // namespace server
