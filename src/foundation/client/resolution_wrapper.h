#pragma once

#include "configuration/quality_settings.h"

namespace foundation {

class ISessionCache;

struct Resolution {
  int width = 0, height = 0;
  bool operator==(const Resolution&) const = default;
};

// How finely the picture is drawn. Players choose a level, such as "high", and each level is a share of the
// window's own resolution.
class ResolutionWrapper {
 public:
  static constexpr std::string_view kTargetResolution = "TargetResolution";

  static int32_t NumberOfResolutions() {
    return int32_t(configuration::ResolutionSettings::ResolutionNames.size());
  }
  static std::string_view ResolutionName(int32_t level);  // the name of the nearest valid level

  // Applies and remembers the choice.
  static void SetResolution(std::string_view name, ISessionCache* sessionCache = nullptr);
  static void SetResolution(int32_t level, ISessionCache* sessionCache = nullptr);
  static std::string Chosen();  // "high" until the player chooses another

  static void ApplyResolutionClamp(float multiplier);   // draws at this share from now on
  static void ReapplyForWindow(int width, int height);  // call when the window's size has changed

  static int32_t DefaultResolutionLevel();  // −1 if there is none for this device

  static inline Resolution BaseResolution;                   // the window's
  static inline configuration::ResolutionSettings Settings;  // the share of each level
  static inline int32_t Level = -1;                          // the level in use
  static inline std::string DefaultResolution;               // the name of the level that suits this device
};

}  // namespace foundation
