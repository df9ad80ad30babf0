#pragma once

#include "backend/controls.h"

namespace backend {

// The match servers as the room scheduler knows them. Safe on any thread.
class Rooms {
 public:
  struct Room {
    std::string status = "ready";  // or "occupied", "terminating", "terminated"
    int64_t runningMatches = 0;
    json::Value metadata;  // "max_matches", "tarrow_server_id", "region", then "ready" or "occupied" by slot
    int64_t heard = 0;
    bool shallEnd = false;
  };

  explicit Rooms(const Clock& clock) : _clock(clock) {}

  // What a server says now and then, and whenever it changes. The result tells whether it is to end.
  bool Report(const std::string& id, const json::Value& report);
  void Terminate(const std::string& id);
  std::map<std::string, Room> All() const;  // without those that have ended or fallen silent

 private:
  bool IsSilent(const Room& room) const;

  const Clock& _clock;
  mutable std::mutex _lock;
  std::map<std::string, Room> _rooms;
};

}  // namespace backend
