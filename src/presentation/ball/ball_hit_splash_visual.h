#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/vector.h"

namespace presentation {

// Where a ball hits something, its object's particles fly; those of the hit before go on.
class BallHitSplashVisual : public core::Behaviour {
 public:
  void PlayHit();
  void SetSplashPosition(core::Vector3 position);
};

}  // namespace presentation
