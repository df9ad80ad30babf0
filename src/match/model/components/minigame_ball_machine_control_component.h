#pragma once

#include "engine/core/vector.h"

namespace match {

// The machine sweeps over its shot positions and back, with two shots at each end.
struct MinigameBallMachineControlComponent {
  int32_t ControlIndex = 0;
  std::vector<core::Vector2> BallMachineShotPositions;
  float TimeToLand = 0;
  bool IncreaseControlIndex = false;

  core::Vector3 GetControlShotPosition();  // also moves on to the next position
};

}  // namespace match
