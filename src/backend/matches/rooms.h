#pragma once

#include "backend/controls.h"

namespace backend {

// The match servers as the room scheduler knows them. Safe on any thread.
class Rooms {
 public:
  struct Room {
    // "ready", "occupied", "terminating" or "terminated". A back end that has been started again hears of its
    // servers by their pings first.
    std::string status = "ready";
    int64_t runningMatches = 0;
    json::Value metadata;  // "max_matches", "tarrow_server_id", "region", then "ready" or "occupied" by slot
    int64_t heard = 0;
    bool shallEnd = false;
  };

  explicit Rooms(const Clock& clock) : _clock(clock) {}

  // A server's report, or its ping, which has no status. The result tells whether it is to end.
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
