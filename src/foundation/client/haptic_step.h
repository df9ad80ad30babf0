#pragma once

namespace foundation {

struct HapticStep {
  bool Continuous = false;                // true: lasts for Duration; false: a tap
  float Intensity = 1, Sharpness = 0.5f;  // 0 to 1
  float Duration = 0;                     // seconds; not for taps
  float Time = 0;                         // seconds after the pattern's start
  bool operator==(const HapticStep&) const = default;
};

using HapticPattern = std::vector<HapticStep>;

}  // namespace foundation
