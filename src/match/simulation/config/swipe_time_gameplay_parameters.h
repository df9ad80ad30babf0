#pragma once

#include "engine/core/vector.h"
#include "match/simulation/config/named_curve.h"

namespace configuration {
class IRuntimeConfiguration;
}

namespace match {

class ContentReader;

// Turns swipes of any screen into the same strokes. A match has its own copy, for the player's screen and
// sensitivity.
class SwipeTimeGameplayParameters {
 public:
  SwipeTimeGameplayParameters(const ContentReader& in,
                              std::shared_ptr<const configuration::IRuntimeConfiguration> configuration);

  float ScreenDpi() const;  // the default density while the device's isn't known
  void ScreenDpi(float value) { _screenDpi = value; }
  void ScreenSize(core::Vector2 pixels) { _screenSize = pixels; }
  float SensitivityMultiplier() const { return _sensitivityMultiplier; }
  void SensitivityMultiplier(float value) { _sensitivityMultiplier = value > 0 ? value : 1; }

  const core::Curve& SpeedNormalizedWithTimeSwiping() const;
  const std::vector<NamedCurve>& SpeedNormalizedWithTimeSwipingCurves() const { return _speedByTime; }
  float GetSpeedNormalizedWithTimeSwiping(float seconds) const {
    return SpeedNormalizedWithTimeSwiping().Evaluate(seconds);
  }

  // Returns the swipe's length in pixels of the reference screen, times the sensitivity. On screens of 7
  // inches and more, swipes count for less.
  float LengthNormalizationWithSwipeLength(float pixels) const {
    return LengthNormalizationWithSwipeLength(pixels, _sensitivityMultiplier);
  }
  float LengthNormalizationWithSwipeLength(float pixels, float modifier) const;

 private:
  double ScreenInches() const;

  std::shared_ptr<const configuration::IRuntimeConfiguration> _configuration;
  std::vector<NamedCurve> _speedByTime;
  core::Vector2 _screenSize;
  float _screenDpi = 0, _screenDpiReferenceValue = 0, _sensitivityMultiplier = 1;
};

}  // namespace match
