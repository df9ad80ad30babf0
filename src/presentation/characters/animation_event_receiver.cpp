/*
 * Turns an animator's clip events into indexed events for listeners; an object without an animator
 * gets no subscription.
 */
#include "presentation/characters/animation_event_receiver.h"

#include "engine/animation/animator.h"
#include "engine/core/scene_object.h"

namespace presentation {

void AnimationEventReceiver::Awake() {
  if (auto* animator = GetObject().Get<animation::Animator>())
    animator->ClipEventReached.Add<&AnimationEventReceiver::OnAnimation>(this);
}

void AnimationEventReceiver::OnAnimation(const animation::ClipEvent& event) {
  if (event.name == "TriggerEvent") TriggerEvent(core::TruncToInt32(event.number));
}

void AnimationEventReceiver::TriggerEvent(int index) {
  // The sign is tested before the cast, as a negative index would become a huge size_t.
  if (index >= 0 && size_t(index) < OnAnimationTriggered.size()) OnAnimationTriggered[size_t(index)].Raise();
}

}  // namespace presentation
