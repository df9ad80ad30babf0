#include "backend/matches/rooms.h"

#include "engine/core/fields.h"
#include "engine/core/files.h"
#include "engine/core/guard.h"
#include "engine/core/saved_file.h"

FIELDS(backend::Rooms::Room, {"status", &R::status}, {"runningMatches", &R::runningMatches},
       {"metadata", &R::metadata}, {"shallEnd", &R::shallEnd})

namespace backend {

Rooms::Rooms(const Clock& clock, std::filesystem::path file) : _clock(clock), _file(std::move(file)) {
  core::ReadSavedFile(_file,
                      [this](const json::Value& kept) { _rooms = json::Read<decltype(_rooms)>(kept); });
  for (auto& [id, room] : _rooms) room.heard = _clock.Steady();
}

Rooms::~Rooms() {
  if (_file.empty()) return;
  core::Guarded("Keeping the match servers",
                [this] { core::ReplaceFile(_file, json::Write(json::From(All()))); });
}

bool Rooms::IsSilent(const Room& room) const {
  constexpr int64_t silence = 90;  // seconds; servers report every 25 or so
  return _clock.Steady() - room.heard > silence;
}

bool Rooms::Report(const std::string& id, const json::Value& report) {
  std::lock_guard lock(_lock);
  Room& room = _rooms[id];
  if (IsSilent(room)) room = {};  // a new server with the same name
  if (report["status"].IsText()) room.status = report["status"].Text();
  if (report["metadata"].IsObject()) room.metadata = report["metadata"];
  if (report["runningMatches"].GetKind() == json::Kind::Int)
    room.runningMatches = report["runningMatches"].Int();
  room.heard = _clock.Steady();
  const bool shallEnd = room.shallEnd;
  if (room.status == "terminated") _rooms.erase(id);
  return shallEnd;
}

bool Rooms::Terminate(const std::string& id) {
  std::lock_guard lock(_lock);
  const auto room = _rooms.find(id);
  if (room == _rooms.end() || IsSilent(room->second)) return false;
  room->second.status = "terminating";
  room->second.shallEnd = true;
  return true;
}

std::map<std::string, Rooms::Room> Rooms::All() const {
  std::lock_guard lock(_lock);
  auto rooms = _rooms;
  std::erase_if(rooms, [&](const auto& room) { return IsSilent(room.second); });
  return rooms;
}

}  // namespace backend
