#include "server/host/gameplay_match_map_state.h"

namespace server {

void GameplayMatchMapState::Start(int32_t roomIndex, const std::string& matchId) {
  _matches[roomIndex].insert(matchId);
  OnStart();
}

void GameplayMatchMapState::Finish(int32_t roomIndex, const std::string& matchId) {
  _matches[roomIndex].erase(matchId);
  OnFinish();
}

std::vector<int32_t> GameplayMatchMapState::GetFreeIndexes() const {
  std::vector<int32_t> free;
  for (const auto& [room, matches] : _matches)
    if (matches.empty()) free.push_back(room);
  return free;
}

json::Value GameplayMatchMapState::GetMapState() const {
  json::Value state = json::Object({});
  for (const auto& [room, matches] : _matches)
    state.Set(std::to_string(room), matches.empty() ? "ready" : "occupied");
  return state;
}

json::Value GameplayMatchMapState::GetOccupiedMapState() const {
  json::Value state = json::Object({});
  for (const auto& [room, matches] : _matches) state.Set(std::to_string(room), "occupied");
  return state;
}

}  // namespace server
