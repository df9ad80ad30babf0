#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/event.h"

namespace animation {
struct ClipEvent;
}

namespace presentation {

// Beside a character's animator: tells screens when its serve leaves the hand and when it is hit.
class CharacterEventAnimationBroadcast : public core::Behaviour {
 public:
  CLONEABLE(CharacterEventAnimationBroadcast)

  core::Event<> OnFootstep;   // the racket meets the ball
  core::Event<> OnBallServe;  // the ball leaves the hand

 protected:
  void Awake() override;

 private:
  void OnAnimation(const animation::ClipEvent& event);
};

}  // namespace presentation
