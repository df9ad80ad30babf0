#pragma once

#include "engine/core/curve.h"

namespace match {

class ContentReader;

// What running and hitting cost, and what tired players lose.
class StaminaParameters {
 public:
  explicit StaminaParameters(const ContentReader& in);

  float GetSpeedHandicap(float staminaRate) const { return _speedHandicapCurve.Evaluate(staminaRate); }
  float GetAgilityHandicap(float staminaRate) const { return _agilityHandicapCurve.Evaluate(staminaRate); }

  float StaminaRallyRecoverRatio;  // the share that comes back between rallies
  float K, RelaxedK, ReceiveK;     // running in general, relaxed, and to receive
  float S, M;                      // of a stroke

 private:
  core::Curve _speedHandicapCurve, _agilityHandicapCurve;
};

}  // namespace match
