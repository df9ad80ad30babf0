/*
 * Derives real time from a steady clock and an offset, or from a held value while stopped, and
 * checks new scales and fixed steps.
 */
#include "engine/core/time.h"

#include "engine/core/error.h"

namespace core {

namespace {
const auto kStart = std::chrono::steady_clock::now();
double Clock() { return std::chrono::duration<double>(std::chrono::steady_clock::now() - kStart).count(); }
}  // namespace

double Time::Real() {
  const double stoppedAt = _stoppedAt;
  return stoppedAt >= 0 ? stoppedAt : Clock() + _offset;
}

void Time::StopClock(double now) { _stoppedAt = now; }

void Time::RunClock() {
  if (_stoppedAt < 0) return;
  // Stored before the stop is lifted, so that Real on another thread doesn't use the old offset.
  // Stopped at 10 with Clock at 4, it becomes 6.
  _offset = _stoppedAt - Clock();
  _stoppedAt = -1;
}

void Time::SetScale(float scale) {
  if (!(scale >= 0 && std::isfinite(scale)))
    throw Argument("time can't run backwards: its scale is 0 or more");
  _scale = scale;
}

void Time::SetFixedDelta(float seconds) {
  if (!(seconds > 0 && std::isfinite(seconds)))
    throw Argument("a fixed step must last longer than 0 seconds");
  _fixedDelta = seconds;
}

}  // namespace core
