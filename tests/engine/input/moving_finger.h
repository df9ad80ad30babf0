#pragma once

#include "engine/core/time.h"
#include "engine/input/input.h"

namespace input::testing {

// A finger that moves evenly, as a device reports it: every 8 ms, whatever the frame rate.
class MovingFinger {
 public:
  // It comes down `late` seconds after the latest frame.
  MovingFinger(core::Vector2 from, core::Vector2 way, double seconds, double late)
      : _from(from), _way(way), _began(core::Time::UnscaledNow() + late), _steps(int(seconds / 0.008)) {}

  bool IsUp() const { return _step > _steps; }
  double EndTime() const { return TimeOf(_steps); }

 private:
  double TimeOf(int step) const { return _began + 0.008 * step; }
  void Report() {
    const double now = core::Time::UnscaledNow();
    for (; !IsUp() && TimeOf(_step) <= now; ++_step) {
      const TouchPhase phase = _step == 0        ? TouchPhase::Began
                               : _step == _steps ? TouchPhase::Ended
                                                 : TouchPhase::Moved;
      Input::ReportTouch(1, phase, _from + _way * (float(_step) / float(_steps)), now - TimeOf(_step));
    }
  }

  const core::Vector2 _from, _way;
  const double _began;
  const int _steps;
  int _step = 0;
  const core::Connection _device = Input::Polling.Add([this] { Report(); });
};

}  // namespace input::testing
