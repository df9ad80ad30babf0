#pragma once

#include "engine/core/ordered_map.h"
#include "engine/core/routine.h"

namespace foundation {

// How smoothly the device draws what the game marks: a match on a court, a minigame.
class PerformanceMarkers final : public core::Object {
 public:
  struct Frames {
    int32_t Count = 0;
    float Seconds = 0, Longest = 0;
  };
  struct Limits {
    int32_t WarmUpFrames = 0;    // the first ones of a stretch don't count
    int32_t MinimumSamples = 0;  // with fewer, nothing is said
  };

  ~PerformanceMarkers() override { StopAll(); }

  void Start(const std::string& marker, Limits limits);
  void Stop(const std::string& marker);

  core::OrderedMap<std::string, Frames> TakeAll();  // ends all that still run

 private:
  struct Stretch {
    core::Ref<core::RunningRoutine> Measuring;
    Limits Allowed;
    Frames Measured;
  };

  core::Routine Measure(std::string marker);
  void StopAll();

  std::map<std::string, Stretch> _stretches;
};

}  // namespace foundation
