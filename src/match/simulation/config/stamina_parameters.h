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
  // Running costs K times the squared speed, each second. RelaxedK and ReceiveK are factors on that speed,
  // for relaxed movement and for running to receive.
  float K, RelaxedK, ReceiveK;
  float S, M;  // a stroke costs M times the ball's speed, plus S times the player's base stamina

 private:
  core::Curve _speedHandicapCurve, _agilityHandicapCurve;
};

}  // namespace match
