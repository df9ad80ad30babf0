#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/vector.h"

namespace presentation {

// The ball's speed, written at a place in the world.
class BallSpeedVisual : public core::Behaviour {
 public:
  void SetSpeed(float metresPerSecond);
  void ShowOnPosition(core::Vector3 position);
  void Hide();
};

}  // namespace presentation
