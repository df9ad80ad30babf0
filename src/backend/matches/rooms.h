#pragma once

#include "backend/controls.h"

namespace backend {

// The match servers as the room scheduler knows them. Thread-safe. The file keeps them while the back end
// restarts: otherwise nobody could begin a match until they report again, and one told to end would go on.
class Rooms {
 public:
  struct Room {
    std::string status = "ready";  // or "occupied", "terminating", "terminated"
    int64_t runningMatches = 0;
    json::Value metadata;  // "max_matches", "tarrow_server_id", "region", then "ready" or "occupied" by slot
    int64_t heard = 0;     // when it last reported, in steady time; isn't saved
    bool shallEnd = false;
  };

  explicit Rooms(const Clock& clock, std::filesystem::path file = {});
  ~Rooms();

  // Takes a server's report, which comes regularly and after changes. Returns whether the server is to end.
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
