#pragma once

#include "backend/controls.h"

namespace backend {

// Limits a player's requests that push something to others: a hundred at once, then one a second. It counts
// requests, not pushes, as one cheer may go to each member of a club.
class PushLimit {
 public:
  explicit PushLimit(const Clock& clock) : _clock(clock) {}

  void Check(const std::string& playerId) const;  // throws a Refusal if the limit is exceeded
  void Count(const std::string& playerId);

 private:
  const Clock& _clock;
  // By player, in milliseconds of steady time. Each request adds a second to this time. Check throws once it
  // is more than 100 seconds ahead of the clock.
  std::unordered_map<std::string, int64_t> _paidOff;
};

}  // namespace backend
