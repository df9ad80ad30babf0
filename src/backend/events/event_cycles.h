#pragma once

#include "engine/core/json.h"

namespace backend {

// A period in which all cycles of an event have the same length.
struct EventCycles {
  int64_t number = 0, start = 0, days = 0;  // number and start of the first cycle; length of all

  int64_t Seconds() const { return days * 86'400; }
  int64_t StartOf(int64_t other) const { return start + (other - number) * Seconds(); }
  int64_t NumberAt(int64_t time) const { return number + (time - start) / Seconds(); }
};

// Players' documents know events by their numbers, which must never fall. So when operators change the length
// of cycles, the running one ends as planned, and the next one gets the next number.
class EventHistory {
 public:
  explicit EventHistory(std::filesystem::path file);

  // Returns an event's history, the oldest first. If `days` is a new length, it applies from the next cycle
  // on.
  std::vector<EventCycles> Of(const std::string& type, int64_t days, int64_t now) const;
  void Keep(const std::map<std::string, int64_t>& daysOfTypes, int64_t now);

 private:
  const std::filesystem::path _file;
  std::map<std::string, std::vector<EventCycles>> _cycles;
};

}  // namespace backend
