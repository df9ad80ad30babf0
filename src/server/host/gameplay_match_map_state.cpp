#include "server/host/gameplay_match_map_state.h"

namespace server {

void GameplayMatchMapState::Start(int32_t roomIndex, const std::string&) {
  _isOccupied[roomIndex] = true;
  OnStart();
}

void GameplayMatchMapState::Finish(int32_t roomIndex, const std::string&) {
  _isOccupied[roomIndex] = false;
  OnFinish();
}

std::vector<int32_t> GameplayMatchMapState::GetFreeIndexes() const {
  std::vector<int32_t> free;
  for (const auto& [room, isOccupied] : _isOccupied)
    if (!isOccupied) free.push_back(room);
  return free;
}

json::Value GameplayMatchMapState::GetMapState() const {
  json::Value state = json::Object({});
  for (const auto& [room, isOccupied] : _isOccupied)
    state.Set(std::to_string(room), isOccupied ? "occupied" : "ready");
  return state;
}

json::Value GameplayMatchMapState::GetOccupiedMapState() const {
  json::Value state = json::Object({});
  for (const auto& [room, isOccupied] : _isOccupied) state.Set(std::to_string(room), "occupied");
  return state;
}

}  // namespace server
