#include "backend/matches/rooms.h"

namespace backend {

bool Rooms::IsSilent(const Room& room) const {
  constexpr int64_t silence = 90;  // seconds; servers report every 25 or so
  return _clock.Now() - room.heard > silence;
}

bool Rooms::Report(const std::string& id, const json::Value& report) {
  std::lock_guard lock(_lock);
  Room& room = _rooms[id];
  if (IsSilent(room)) room = {};  // another server of that name
  if (report["status"].IsText()) room.status = report["status"].Text();
  if (report["metadata"].IsObject()) room.metadata = report["metadata"];
  if (report["runningMatches"].GetKind() == json::Kind::Int)
    room.runningMatches = report["runningMatches"].Int();
  room.heard = _clock.Now();
  const bool shallEnd = room.shallEnd;
  if (room.status == "terminated") _rooms.erase(id);
  return shallEnd;
}

void Rooms::Terminate(const std::string& id) {
  std::lock_guard lock(_lock);
  if (const auto room = _rooms.find(id); room != _rooms.end()) room->second.shallEnd = true;
}

std::map<std::string, Rooms::Room> Rooms::All() const {
  std::lock_guard lock(_lock);
  auto rooms = _rooms;
  std::erase_if(rooms, [&](const auto& room) { return IsSilent(room.second); });
  return rooms;
}

}  // namespace backend
