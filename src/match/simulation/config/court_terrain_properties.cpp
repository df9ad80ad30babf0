/*
 * Works out which part of the ball's velocity a bounce keeps on each axis.
 */
#include "match/simulation/config/court_terrain_properties.h"

#include "engine/core/functions.h"

namespace match {

core::Vector3 CourtTerrainProperties::GetRestitution(float yVelocityBeforeContact) const {
  // With the default coefficients, a vertical speed of 9 keeps 1 - 0.13 * 3 = 0.61.
  const float kept = 1 - _aVerticalRestitutionCoefficient *
                             core::Pow(std::abs(yVelocityBeforeContact), _bVerticalRestitutionCoefficient);
  // The limits keep a very hard impact from giving a negative factor, and a speed of 0 from giving
  // 1.
  return {_horizontalRestitution, std::max(std::min(kept, 0.95f), 0.05f), _horizontalRestitution};
}

}  // namespace match
