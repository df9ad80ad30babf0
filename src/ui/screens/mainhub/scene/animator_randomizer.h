#pragma once

#include "engine/core/behaviour.h"

namespace animation {
class Animator;
}

namespace ui {

// Keeps a group of animators from moving in step: each gets its own speed, and starts anywhere in its current
// state.
class AnimatorRandomizer : public core::Behaviour {
 public:
  std::vector<core::Ref<animation::Animator>> animators;
  size_t layer = 0;
  float minSpeed = 0.9f, maxSpeed = 1.1f;

 protected:
  void Start() override;
};

}  // namespace ui
