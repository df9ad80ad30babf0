#pragma once

#include "engine/core/json.h"

namespace backend {

// Since when the cycles of an event are as long as they are now.
struct EventCycles {
  int64_t number = 0, start = 0, days = 0;  // of the first of them

  int64_t Seconds() const { return days * 86'400; }
  int64_t StartOf(int64_t other) const { return start + (other - number) * Seconds(); }
  int64_t NumberAt(int64_t time) const { return number + (time - start) / Seconds(); }
};

// Players' documents know events by their numbers, which may never fall. So when operators change the length of cycles,
// the running one ends as it would have, and the next has the next number.
class EventHistory {
 public:
  explicit EventHistory(std::filesystem::path file);

  // The oldest cycles first, with those that begin now that they last so many days.
  std::vector<EventCycles> Of(const std::string& type, int64_t days, int64_t now) const;
  void Keep(const std::map<std::string, int64_t>& daysOfTypes, int64_t now);

 private:
  const std::filesystem::path _file;
  std::map<std::string, std::vector<EventCycles>> _cycles;
};

}  // namespace backend
