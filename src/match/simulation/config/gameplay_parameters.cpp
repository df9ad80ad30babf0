/*
 * Reads the parameters of strokes, serves and movement once and then answers lookups on them.
 * Where content gives several curves for one purpose, the runtime configuration is asked for an
 * index at each call, so a change of that index takes effect without loading again. The other
 * curves and the plain numbers are fixed after construction. StrokeToleranceForEntity stands
 * apart: it is static and uses only the entity, the remote timing and the step.
 */
#include "match/simulation/config/gameplay_parameters.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/numbers.h"
#include "match/model/components/delay_stroke_tolerance_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/game_entity.h"
#include "match/simulation/config/content_reader.h"
#include "match/simulation/config/gameplay_remote_config.h"

namespace match {

namespace {
// Keeps the order of the content, because the runtime configuration picks a curve by its position
// in the list.
std::vector<InvertibleCurve> ReadInvertible(const ContentReader& in, std::string_view key) {
  std::vector<InvertibleCurve> curves;
  for (const ContentReader& item : in.Items(key))
    curves.push_back({{item.GetText("name"), item.GetCurve("curve")}, item.GetCurve("inverse")});
  return curves;
}
}  // namespace

GameplayParameters::GameplayParameters(
    const ContentReader& in, std::shared_ptr<const configuration::IRuntimeConfiguration> configuration)
    : _configuration(std::move(configuration)),
      _radialErrorByScore(ReadInvertible(in, "radialErrorByScore")),
      _radialErrorMultiplierBySwipeSpeed(in.GetNamedCurves("radialErrorMultiplierBySwipeSpeed")),
      _timeToLandIncreaseByScore(in.GetNamedCurves("timeToLandIncreaseByScore")),
      _relativeNssPenaltyByScore(in.GetNamedCurves("relativeSwipeSpeedPenaltyByScore")),
      _recoverTimeByTimeSurplus(in.GetCurve("recoverTimeByTimeSurplus")),
      _recoverTimeMultiplierBySwipeSpeed(in.GetCurve("recoverTimeMultiplierBySwipeSpeed")),
      _effectiveStrokeSpeedCurve(in.GetCurve("effectiveStrokeSpeed")),
      _reachByHandicapTime(in.GetCurve("reachByHandicapTime")),
      _quickCatchScoreOverride(in.GetCurve("quickCatchScoreOverride")),
      _longCatchScoreOverride(in.GetCurve("longCatchScoreOverride")),
      _moveInputBlockTimeMs(in.GetFloat("moveInputBlockTimeMs")),
      _serveTimeout(in.GetFloat("serveTimeout")),
      _botMatchServeTimeout(in.GetFloat("botMatchServeTimeout")),
      _letRestitution(in.GetFloat("letRestitution")),
      _letFriction(in.GetFloat("letFriction")),
      _ballRadius(in.GetFloat("ballRadius")),
      _automaticMovementSpeedModifier(in.GetFloat("automaticMovementSpeedModifier")),
      _automaticMovementOffset(in.GetFloat("automaticMovementOffset")),
      _automaticMovementClampValue(in.GetFloat("automaticMovementClampValue")) {
  // The limit getters below index the second and fourth key without a bounds check. Checking every
  // curve here, not just the one now selected, lets the runtime configuration switch between them
  // later.
  for (const NamedCurve& each : _radialErrorMultiplierBySwipeSpeed)
    if (each.Curve.Keys().size() < 4)
      throw core::Format(
          "radialErrorMultiplierBySwipeSpeed: its second and fourth point are read as limits, so each curve "
          "needs four");
}

// The reference points into this object and must not outlive it. at() throws if the configured
// index is beyond the curves that were loaded.
const core::Curve& GameplayParameters::RadialErrorByScore() const {
  return _radialErrorByScore.at(_configuration->RadialErrorByScoreIndex()).Curve;
}

// Uses the same index as RadialErrorByScore, so that both directions belong to the same pair of
// curves. The result is cut, not rounded: 70.02 gives 70, but 69.99 would give 69. This is why the
// inverse curves are rounded up a little.
int32_t GameplayParameters::ScoreByRadialError(float error) const {
  return core::TruncToInt32(
      _radialErrorByScore.at(_configuration->RadialErrorByScoreIndex()).Inverse.Evaluate(error));
}

// The multiplier and both of its limits go through this selection, so they refer to the same curve
// as long as the configured index stays the same.
const core::Curve& GameplayParameters::RadialErrorMultiplier() const {
  return _radialErrorMultiplierBySwipeSpeed
      .at(_configuration->RadialErrorMultiplierByNormalizedSwipeSpeedIndex())
      .Curve;
}

float GameplayParameters::RadialErrorMultiplierBySwipeNormalizedSpeed(float speed) const {
  return RadialErrorMultiplier().Evaluate(speed);
}
// A key's time is its place on the input axis, so this is a swipe speed and not a multiplier.
float GameplayParameters::FirstThirdLimitStdDevErrorNormalizedSpeed() const {
  return RadialErrorMultiplier().Keys()[1].time;
}
float GameplayParameters::SecondThirdLimitStdDevErrorNormalizeSpeed() const {
  return RadialErrorMultiplier().Keys()[3].time;
}

// The curve is chosen by its own index, independent of the one for the radial error.
float GameplayParameters::TimeToLandIncreaseByScore(float score) const {
  return _timeToLandIncreaseByScore.at(_configuration->TimeToLandIncreaseByScoreIndex())
      .Curve.Evaluate(score);
}
float GameplayParameters::RelativeNssPenaltyByScore(float score) const {
  return _relativeNssPenaltyByScore.at(_configuration->RelativeNssPenaltyByScoreIndex())
      .Curve.Evaluate(score);
}

// The step must be in seconds, like the other times. With the default timing and a step of 0.05, a
// contact 1 tick away gives 0.5 + (0.1 - 0.05) = 0.55 seconds, and one 3 ticks away gives 0.5. Any
// delay of the entity is added to that.
float GameplayParameters::StrokeToleranceForEntity(const GameEntity& entity,
                                                   const GameplayRemoteConfig& config, float step) {
  const float delay = entity.hasDelayStrokeTolerance() ? entity.delayStrokeTolerance().secondsToDelay : 0;
  // Without a planned contact the time until it counts as 0, so the tolerance grows by the whole
  // MinStrokeTime.
  const float untilContact = entity.hasStrokeContact()
                                 ? static_cast<float>(entity.strokeContact().TicksFromInitialPosition) * step
                                 : 0;
  // The max keeps a distant contact from shortening the tolerance: it can only be extended.
  return delay + (config.StrokeTimeTolerance + std::max(config.MinStrokeTime - untilContact, 0.f));
}

}  // namespace match
