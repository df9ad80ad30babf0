#pragma once

namespace foundation {

struct HapticStep {
  bool Continuous = false;                // a vibration of that duration, or a tap
  float Intensity = 1, Sharpness = 0.5f;  // 0 to 1
  float Duration = 0;                     // seconds, of vibrations only
  float Time = 0;                         // after the pattern's start
  bool operator==(const HapticStep&) const = default;
};

using HapticPattern = std::vector<HapticStep>;

}  // namespace foundation
