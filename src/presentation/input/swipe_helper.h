#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/ref.h"
#include "engine/core/vector.h"

namespace render {
class LineRenderer;
}

namespace presentation {

// Shows on the court how to swipe: a finger draws a line from the player's feet forwards, again and again.
class SwipeHelper : public core::Behaviour {
 public:
  void SetAnimationSpeed(float speed) { _speed = speed; }
  void SetColorToStrongShot();
  void SetFeet(core::Vector3 position);

 protected:
  void Awake() override;
  void Update() override;

 private:
  core::Ref<core::Transform> _finger;
  core::Ref<render::LineRenderer> _edge, _line;
  core::Vector3 _start;
  float _speed = 1, _time = 0;
};

}  // namespace presentation
