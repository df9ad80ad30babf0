#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/event.h"

namespace animation {
struct ClipEvent;
}

namespace presentation {

// Tells screens when the ball of an animated serve leaves the hand, and when it is hit. Sits beside the
// character's animator.
class CharacterEventAnimationBroadcast : public core::Behaviour {
 public:
  CLONEABLE(CharacterEventAnimationBroadcast)

  core::Event<> OnFootstep;   // despite its name: the racket hits the ball
  core::Event<> OnBallServe;  // the ball leaves the hand

 protected:
  void Awake() override;

 private:
  void OnAnimation(const animation::ClipEvent& event);
};

}  // namespace presentation
