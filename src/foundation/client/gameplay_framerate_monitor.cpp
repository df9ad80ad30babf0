/*
 * Averages the frame rate over short intervals in a routine that runs from Start until Stop.
 * Complete passes the collected samples to the handler and then drops them. Stop keeps them, so
 * that Complete can follow it.
 */
#include "foundation/client/gameplay_framerate_monitor.h"

#include "engine/core/time.h"

namespace foundation {

using core::Time;

constexpr float kMeasuredTime = 30, kInterval = 0.2f;  // seconds of game time

GameplayFramerateMonitor::GameplayFramerateMonitor(ResultHandler<Result> resultHandler)
    : _resultHandler(std::move(resultHandler)) {
  // 30 / 0.2 = 150 samples, with two to spare.
  _samples.reserve(size_t(kMeasuredTime / kInterval) + 2);
}

void GameplayFramerateMonitor::Start(std::string source) {
  Stop();
  _samples.clear();
  _source = std::move(source);
  _started = true;
  _sampling = core::Start(Sample());
}

void GameplayFramerateMonitor::Stop() {
  if (_sampling) _sampling->Stop();
}

void GameplayFramerateMonitor::Complete() {
  Stop();
  // Checks the flag rather than the routine, which Stop may have ended long before.
  if (!std::exchange(_started, false)) return;
  _lastMeasure = 0;
  if (_samples.size() > 1) _resultHandler(_source, _samples);
  _samples.clear();
}

core::Routine GameplayFramerateMonitor::Sample() {
  float left = kMeasuredTime, untilSample = 0, sum = 0;
  int frames = 0;
  while (true) {
    // Intervals follow game time but rates use real time, so slow motion doesn't distort the
    // measured rate.
    untilSample -= Time::Delta();
    left -= Time::Delta();
    if (Time::UnscaledDelta() > 0) {
      sum += 1 / Time::UnscaledDelta();
      ++frames;
    }
    if (untilSample <= 0 && frames > 0) {
      _lastMeasure = sum / float(frames);
      if (left > 0) _samples.push_back(_lastMeasure);
      untilSample = kInterval;
      sum = 0;
      frames = 0;
    }
    co_await core::NextFrame();
  }
}

}  // namespace foundation
