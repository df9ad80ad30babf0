#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/event.h"

namespace animation {
struct ClipEvent;
}

namespace presentation {

// Sits beside an animator, whose clips raise these events: they call "TriggerEvent" with the event's index.
class AnimationEventReceiver : public core::Behaviour {
 public:
  explicit AnimationEventReceiver(size_t events) : OnAnimationTriggered(events) {}
  CLONEABLE(AnimationEventReceiver)

  std::vector<core::Event<>> OnAnimationTriggered;
  void TriggerEvent(int index);  // no-op if there is no such event

 protected:
  void Awake() override;

 private:
  void OnAnimation(const animation::ClipEvent& event);
};

}  // namespace presentation
