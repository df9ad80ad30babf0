/*
 * Converts swipe lengths to a common reference screen and picks the curve that turns swipe time
 * into speed. The reference density and the sensitivity are taken at construction, while the
 * default density and the curve's index are asked of the configuration on each call.
 */
#include "match/simulation/config/swipe_time_gameplay_parameters.h"

#include "configuration/runtime_configuration.h"
#include "match/simulation/config/content_reader.h"

namespace match {

SwipeTimeGameplayParameters::SwipeTimeGameplayParameters(
    const ContentReader& in, std::shared_ptr<const configuration::IRuntimeConfiguration> configuration)
    : _configuration(std::move(configuration)), _speedByTime(in.GetNamedCurves("normalizedSpeedByTime")) {
  // Reads the member because the parameter has been moved from.
  const configuration::RemoteConfiguration& remote = _configuration->RemoteConfiguration();
  _screenDpiReferenceValue = remote.ScreenDpiReferenceValue;
  // The setter turns a sum of 0 or less into 1.
  if (remote.SwipeCalibration.Enabled) SensitivityMultiplier(remote.SwipeCalibration.DefaultValue + 1);
}

float SwipeTimeGameplayParameters::ScreenDpi() const {
  return _screenDpi > 0 ? _screenDpi : _configuration->RemoteConfiguration().ScreenDpiDefaultValue;
}

const core::Curve& SwipeTimeGameplayParameters::SpeedNormalizedWithTimeSwiping() const {
  return _speedByTime.at(_configuration->NormalizedSpeedByTimeIndex()).Curve;
}

double SwipeTimeGameplayParameters::ScreenInches() const {
  const double width = _screenSize.x / ScreenDpi(), height = _screenSize.y / ScreenDpi();
  return std::sqrt(width * width + height * height);
}

float SwipeTimeGameplayParameters::LengthNormalizationWithSwipeLength(float pixels, float modifier) const {
  // At a reference of 326, 230 pixels on a small screen of 460 dpi count as 163, on a large one as
  // about 96.
  const float reference = ScreenInches() < 7.0 ? _screenDpiReferenceValue : _screenDpiReferenceValue / 1.7f;
  return reference * pixels / ScreenDpi() * modifier;
}

}  // namespace match
