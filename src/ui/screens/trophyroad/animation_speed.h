#pragma once

#include "configuration/client_config.h"

namespace ui {

// The speed at which the road moves, as set by operators.
class TrophyRoadAnimationSpeed {
 public:
  TrophyRoadAnimationSpeed() = default;  // the usual speed
  explicit TrophyRoadAnimationSpeed(const configuration::TrophyRoadRemoteConfig& config)
      : Multiplier(Sanitize(config.AnimationSpeedMultiplier)) {}

  const float Multiplier = 1;

  float Scale(float seconds) const { return seconds / Multiplier; }

 private:
  static float Sanitize(float speed) {
    return std::isfinite(speed) && speed > 0 ? std::clamp(speed, 0.1f, 10.f) : 1;
  }
};

}  // namespace ui
