#pragma once

#include "engine/core/behaviour.h"

namespace animation {
class ArmSolver;
}

namespace presentation {

class CharacterCustomization;

// Keeps the free hand on the racket's grip in two-handed strokes.
class CharacterGameplayNonDominantHandIK : public core::Behaviour {
 public:
  void Setup(CharacterCustomization& custom);

  void SetIKWeight(float weight);
  void DestroySelf();  // the animation alone moves the arm from now on

 private:
  core::Ref<animation::ArmSolver> _armIK;
};

}  // namespace presentation
