#pragma once

#include "engine/core/numbers.h"
#include "engine/core/time.h"

namespace core {

// For what happens every `interval` seconds of game time, beginning now. A long frame holds several beats, a
// short one may hold none.
class Beats {
 public:
  explicit Beats(double interval) : _interval(interval) {}

  // Returns the number of beats since the last call. The first beat is due at once.
  int Due() {
    constexpr double rounding = 1e-6;  // the sum of many short frames can fall just short of a round number
    const int count = 1 + TruncToInt32((Time::Now() - _start + rounding) / _interval);
    return count - std::exchange(_taken, count);
  }

 private:
  double _interval, _start = Time::Now();
  int _taken = 0;
};

}  // namespace core
