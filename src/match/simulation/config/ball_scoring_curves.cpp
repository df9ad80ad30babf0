/*
 * Selects a character's scoring curves from the shared lists by index and returns them by value,
 * so the result doesn't point into those lists. Two helpers do the selection and differ in how
 * strictly they treat an index past the end.
 */
#include "match/simulation/config/ball_scoring_curves.h"

#include "engine/core/error.h"
#include "match/simulation/config/character_curve_parameters.h"
#include "match/simulation/config/physics_attributes.h"

namespace match {

namespace {

core::Curve Pick(const std::vector<core::Curve>& curves, int16_t index) {
  // Must come before the cast: -1 as a size_t would be a huge index and throw instead of giving an
  // empty curve.
  if (index < 0) return {};
  // With three curves, 2 is the last valid index and 3 throws.
  if (static_cast<size_t>(index) >= curves.size())
    throw core::OutOfRange("there is no scoring curve " + std::to_string(index));
  return curves[static_cast<size_t>(index)];
}
core::Curve PickHeightCurve(const std::vector<NamedCurve>& curves, int16_t index) {
  const bool isThere = index >= 0 && static_cast<size_t>(index) < curves.size();
  return isThere ? curves[static_cast<size_t>(index)].Curve : core::Curve();
}

}  // namespace

BallScoringCurves::BallScoringCurves(const CharacterCurveParameters& curves,
                                     const BallScoringAttributes& attributes)
    : ScoreByBallSpeedCurve(Pick(curves.ScoreByBallSpeed, attributes.ScoreByBallSpeedCurveType)),
      ScoreByBallRelativeHeightCurve(
          PickHeightCurve(curves.ScoreByBallRelativeHeight, attributes.ScoreByBallRelativeHeightCurveType)),
      ScoreByBallAbsoluteHeightCurve(
          PickHeightCurve(curves.ScoreByBallAbsoluteHeight, attributes.ScoreByBallAbsoluteHeightCurveType)),
      ScoreByBallDistanceCurve(Pick(curves.ScoreByBallDistance, attributes.ScoreByBallDistanceCurveType)),
      NormalizedScoreByNormalizedHandicapTimeCurve(
          Pick(curves.NormalizedScoreByNormalizedHandicapTime,
               attributes.NormalizedScoreByNormalizedHandicapTimeCurveType)) {}

}  // namespace match
