#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/vector.h"

namespace presentation {

// Throws particles from where a ball hits something. Particles of earlier hits fly on.
class BallHitSplashVisual : public core::Behaviour {
 public:
  void PlayHit();
  void SetSplashPosition(core::Vector3 position);
};

}  // namespace presentation
