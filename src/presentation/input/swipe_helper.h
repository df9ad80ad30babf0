#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/ref.h"

namespace presentation {

// Shows on the court how to swipe: a finger draws a line from its place forwards, again and again.
class SwipeHelper : public core::Behaviour {
 public:
  void SetAnimationSpeed(float speed) { _speed = speed; }
  void SetColorToStrongShot();

 protected:
  void Awake() override;
  void Update() override;

 private:
  core::Ref<core::Transform> _finger;
  core::Ref<core::SceneObject> _swipeLineNormal, _swipeLineStrong;
  float _speed = 1, _time = 0;
};

}  // namespace presentation
