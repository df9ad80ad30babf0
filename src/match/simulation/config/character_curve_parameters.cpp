/*
 * Loads the sets of curves that rate a stroke, one settings key for each set. A key that is
 * missing or holds no curve makes the reader throw during construction.
 */
#include "match/simulation/config/character_curve_parameters.h"

#include "match/simulation/config/content_reader.h"

namespace match {

CharacterCurveParameters::CharacterCurveParameters(const ContentReader& in)
    : ScoreByBallSpeed(in.GetCurves("ballSpeed")),
      ScoreByBallDistance(in.GetCurves("distance")),
      ScoreByBallRelativeHeight(in.GetNamedCurves("relativeHeight")),
      ScoreByBallAbsoluteHeight(in.GetNamedCurves("absoluteHeight")),
      NormalizedScoreByNormalizedHandicapTime(in.GetCurves("handicapTime")) {}

}  // namespace match
