#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/vector.h"

// Simple movements of things in arenas and on screens, in game time.
namespace foundation {

// Stays upright, whatever it hangs on.
class AllwaysLookingUp : public core::Behaviour {
 public:
  CLONEABLE(AllwaysLookingUp)

 protected:
  void LateUpdate() override;
};

// Sways and hops around its parent's origin in sine waves, never below it.
class BounceAnimator : public core::Behaviour {
 public:
  CLONEABLE(BounceAnimator)
  core::Vector3 angle, pos;  // how far, in degrees and metres
  core::Vector3 speed;       // radians a second

 protected:
  void Update() override;
};

// Swings about a tilted axis, neighbours one after the other: flags, lamps, trees.
class RandomOscillate : public core::Behaviour {
 public:
  CLONEABLE(RandomOscillate)
  core::Vector2 offset;            // how far it leans from hanging straight down
  float angle = 0, amplitude = 0;  // degrees
  float speed = 1;
  bool simpleAnim = true;  // true: in a sine wave; false: irregularly, as in a breeze

 protected:
  void Update() override;
};

class SpinObject : public core::Behaviour {
 public:
  CLONEABLE(SpinObject)
  float Speed = 1;  // degrees a second

 protected:
  void Update() override;
};

}  // namespace foundation
