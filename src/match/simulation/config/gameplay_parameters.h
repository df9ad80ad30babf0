#pragma once

#include "match/simulation/config/named_curve.h"

namespace configuration {
class IRuntimeConfiguration;
}

namespace match {

class ContentReader;
class GameEntity;
struct GameplayRemoteConfig;

// A curve and its inverse, which is given separately because it is rounded up a little.
struct InvertibleCurve : NamedCurve {
  core::Curve Inverse;
};

// The parameters of strokes, serves and movement. Loaded once, shared by every match. Where several curves
// are given, the runtime configuration picks one at each call.
class GameplayParameters {
 public:
  GameplayParameters(const ContentReader& in,
                     std::shared_ptr<const configuration::IRuntimeConfiguration> configuration);

  // By how many metres a stroke of this score misses its aim, and the reverse.
  const core::Curve& RadialErrorByScore() const;
  float RadialErrorByScore(float score) const { return RadialErrorByScore().Evaluate(score); }
  int32_t ScoreByRadialError(float error) const;

  float RadialErrorMultiplierBySwipeNormalizedSpeed(float speed) const;
  // The swipe speeds between which the error grows least.
  float FirstThirdLimitStdDevErrorNormalizedSpeed() const;
  float SecondThirdLimitStdDevErrorNormalizeSpeed() const;

  float TimeToLandIncreaseByScore(float score) const;
  float RelativeNssPenaltyByScore(float score) const;
  float NormalizedRecoverTime(float timeSurplus) const {
    return _recoverTimeByTimeSurplus.Evaluate(timeSurplus);
  }
  float RecoverTimeMultiplierWithNormalizedInputSpeed(float speed) const {
    return _recoverTimeMultiplierBySwipeSpeed.Evaluate(speed);
  }
  float ReachByHandicapTime(float time) const { return _reachByHandicapTime.Evaluate(time); }
  float QuickCatchScoreOverride(float normalizedHelp) const {
    return _quickCatchScoreOverride.Evaluate(normalizedHelp);
  }
  float LongCatchScoreOverride(float normalizedHelp) const {
    return _longCatchScoreOverride.Evaluate(normalizedHelp);
  }
  const core::Curve& StrokeSpeedCurve() const { return _effectiveStrokeSpeedCurve; }

  // How long after the planned contact a stroke may still arrive, in seconds. `entity` is the player or the
  // ball for which the contact is planned.
  static float StrokeToleranceForEntity(const GameEntity& entity,
                                        const GameplayRemoteConfig& gameplayRemoteConfig,
                                        float unscaledFixedDeltaTime);

  // All curves, in the order in which the runtime configuration counts them.
  const std::vector<InvertibleCurve>& RadialErrorByScoreCurves() const { return _radialErrorByScore; }
  const std::vector<NamedCurve>& RadialErrorMultiplierBySwipeNormalizedSpeedCurves() const {
    return _radialErrorMultiplierBySwipeSpeed;
  }
  const std::vector<NamedCurve>& TimeToLandIncreaseByScoreCurves() const {
    return _timeToLandIncreaseByScore;
  }
  const std::vector<NamedCurve>& RelativeNssPenaltyByScoreCurves() const {
    return _relativeNssPenaltyByScore;
  }

  float ServeTimeout() const { return _serveTimeout; }
  float BotMatchServeTimeout() const { return _botMatchServeTimeout; }
  float LetRestitution() const { return _letRestitution; }
  float LetFriction() const { return _letFriction; }
  float BallRadius() const { return _ballRadius; }
  float AutomaticMovementSpeedModifier() const { return _automaticMovementSpeedModifier; }
  float AutomaticMovementOffset() const { return _automaticMovementOffset; }
  float AutomaticMovementClampValue() const { return _automaticMovementClampValue; }
  float MoveInputBlockTimeMs() const { return _moveInputBlockTimeMs; }

 private:
  const core::Curve& RadialErrorMultiplier() const;

  std::shared_ptr<const configuration::IRuntimeConfiguration> _configuration;
  std::vector<InvertibleCurve> _radialErrorByScore;
  std::vector<NamedCurve> _radialErrorMultiplierBySwipeSpeed, _timeToLandIncreaseByScore,
      _relativeNssPenaltyByScore;
  core::Curve _recoverTimeByTimeSurplus, _recoverTimeMultiplierBySwipeSpeed, _effectiveStrokeSpeedCurve,
      _reachByHandicapTime, _quickCatchScoreOverride, _longCatchScoreOverride;
  float _moveInputBlockTimeMs, _serveTimeout, _botMatchServeTimeout, _letRestitution, _letFriction,
      _ballRadius, _automaticMovementSpeedModifier, _automaticMovementOffset, _automaticMovementClampValue;
};

}  // namespace match
