#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/vector.h"

namespace animation {
class ArmSolver;
}

namespace presentation {

class CharacterCustomization;

// Leads the racket's strings to the ball.
class CharacterGameplayDominantHandIK : public core::Behaviour {
 public:
  void Setup(CharacterCustomization& custom);

  // Call each frame after the animators. While `weight` rises, the strings go to the ball; then they swing
  // on.
  void Reach(core::Vector3 ball, float weight);
  void DestroySelf();  // the animation alone moves the arm from now on

 private:
  core::Ref<animation::ArmSolver> _armIK;
  core::Vector3 _offset;  // of the strings from where the clip has them
};

}  // namespace presentation
