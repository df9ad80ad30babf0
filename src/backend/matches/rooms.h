#pragma once

#include "backend/controls.h"

namespace backend {

// The match servers as the room scheduler knows them. Safe on any thread. The file keeps them while the back end restarts:
// until they report again nobody could begin a match, and one that was told to end would go on.
class Rooms {
 public:
  struct Room {
    std::string status = "ready";  // or "occupied", "terminating", "terminated"
    int64_t runningMatches = 0;
    json::Value metadata;  // "max_matches", "tarrow_server_id", "region", then "ready" or "occupied" by slot
    int64_t heard = 0;     // by the steady time, which isn't kept
    bool shallEnd = false;
  };

  explicit Rooms(const Clock& clock, std::filesystem::path file = {});
  ~Rooms();

  // What a server says now and then, and whenever it changes. The result tells whether it is to end.
  bool Report(const std::string& id, const json::Value& report);
  bool Terminate(const std::string& id);    // false when there is none of that name
  std::map<std::string, Room> All() const;  // without those that have ended or fallen silent

 private:
  bool IsSilent(const Room& room) const;

  const Clock& _clock;
  const std::filesystem::path _file;
  mutable std::mutex _lock;
  std::map<std::string, Room> _rooms;
};

}  // namespace backend
