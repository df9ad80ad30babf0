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

  // Each frame after the animators: while the weight rises the strings go to the ball, then they swing on.
  void Reach(core::Vector3 ball, float weight);
  void DestroySelf();  // the animation alone moves the arm from now on

 private:
  core::Ref<animation::ArmSolver> _armIK;
  core::Vector3 _offset;  // from where the clip has the strings
};

}  // namespace presentation
