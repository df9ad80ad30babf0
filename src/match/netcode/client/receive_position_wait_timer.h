#pragma once

#include "engine/core/numbers.h"
#include "engine/core/time.h"

namespace match {

// Measures how long after the local player's stroke the server's state shows the opponent receiving. Only
// matches that report these times have this timer.
class ReceivePositionWaitTimer {
 public:
  void StartTimer() { _lastStroke = core::Time::Real(); }
  void StopTimer() {
    if (_lastStroke) _samples.push_back(core::TruncToInt32((core::Time::Real() - *_lastStroke) * 1000));
    _lastStroke.reset();
  }
  void Clear() { *this = {}; }
  bool HasStarted() const { return _lastStroke.has_value(); }
  const std::vector<int32_t>& Samples() const { return _samples; }  // milliseconds

 private:
  std::optional<double> _lastStroke;
  std::vector<int32_t> _samples;
};

}  // namespace match
