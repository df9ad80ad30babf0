#pragma once

#include "backend/controls.h"

namespace backend {

// What a player's requests push to others, whatever he asks for: a hundred such requests at once, then one a second. Not
// the pushes count, as one cheer may go to each member of a club.
class PushLimit {
 public:
  explicit PushLimit(const Clock& clock) : _clock(clock) {}

  void Check(const std::string& playerId) const;  // throws a Refusal for who has had more than that
  void Count(const std::string& playerId);

 private:
  const Clock& _clock;
  std::unordered_map<std::string, int64_t> _paidOff;  // when that is, in steady milliseconds, by player
};

}  // namespace backend
