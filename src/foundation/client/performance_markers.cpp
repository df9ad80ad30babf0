#include "foundation/client/performance_markers.h"

#include "engine/core/time.h"

namespace foundation {

void PerformanceMarkers::Start(const std::string& marker, Limits limits) {
  Stop(marker);
  _stretches[marker].Allowed = limits;
  _stretches[marker].Measuring = core::Start(Measure(marker));
}

void PerformanceMarkers::Stop(const std::string& marker) {
  const auto stretch = _stretches.find(marker);
  if (stretch != _stretches.end() && stretch->second.Measuring) stretch->second.Measuring->Stop();
}

void PerformanceMarkers::StopAll() {
  for (const auto& [marker, stretch] : _stretches) Stop(marker);
}

core::OrderedMap<std::string, PerformanceMarkers::Frames> PerformanceMarkers::TakeAll() {
  StopAll();
  core::OrderedMap<std::string, Frames> measured;
  for (const auto& [marker, stretch] : std::exchange(_stretches, {}))
    if (stretch.Measured.Count > 0 && stretch.Measured.Count >= stretch.Allowed.MinimumSamples)
      measured[marker] = stretch.Measured;
  return measured;
}

core::Routine PerformanceMarkers::Measure(std::string marker) {
  for (int32_t skipped = 0; skipped < _stretches[marker].Allowed.WarmUpFrames; ++skipped)
    co_await core::NextFrame();
  while (true) {
    co_await core::NextFrame();
    Frames& frames = _stretches[marker].Measured;
    const float seconds = core::Time::UnscaledDelta();
    ++frames.Count;
    frames.Seconds += seconds;
    frames.Longest = std::max(frames.Longest, seconds);
  }
}

}  // namespace foundation
