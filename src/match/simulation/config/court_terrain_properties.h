#pragma once

#include "engine/core/vector.h"
#include "match/simulation/config/court_sides.h"

namespace match {

// How one kind of ground treats the ball and the players' feet.
class CourtTerrainProperties {
 public:
  TerrainType Type = TerrainType::Hard;
  core::Vector3 TerminalVelocity;
  float RecoverTimeMultiplier = 1;

  CourtTerrainProperties() = default;
  CourtTerrainProperties(TerrainType type, core::Vector3 terminalVelocity, float recoverTimeMultiplier,
                         core::Vector3 restitution)
      : Type(type),
        TerminalVelocity(terminalVelocity),
        RecoverTimeMultiplier(recoverTimeMultiplier),
        _horizontalRestitution(restitution.x),
        _aVerticalRestitutionCoefficient(restitution.y),
        _bVerticalRestitutionCoefficient(restitution.z) {}

  // What is left of the velocity after a bounce, by axis: the harder the ball comes down, the less.
  core::Vector3 GetRestitution(float yVelocityBeforeContact) const;

 private:
  float _horizontalRestitution = 0.7f;
  float _aVerticalRestitutionCoefficient = 0.13f;
  float _bVerticalRestitutionCoefficient = 0.5f;
};

}  // namespace match
