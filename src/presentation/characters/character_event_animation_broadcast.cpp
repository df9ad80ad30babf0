#include "presentation/characters/character_event_animation_broadcast.h"

#include "engine/animation/animator.h"
#include "engine/core/scene_object.h"

namespace presentation {

void CharacterEventAnimationBroadcast::Awake() {
  GetObject()
      .Get<animation::Animator>()
      ->ClipEventReached.Add<&CharacterEventAnimationBroadcast::OnAnimation>(this);
}

void CharacterEventAnimationBroadcast::OnAnimation(const animation::ClipEvent& event) {
  if (event.name == "StrokeContactPoint") OnFootstep.Raise();
  if (event.name == "LeaveHand") OnBallServe.Raise();
}

}  // namespace presentation
