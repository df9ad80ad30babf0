#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/event.h"

namespace animation {
struct ClipEvent;
}

namespace presentation {

// Beside an animator: its clips raise these events by "TriggerEvent" with the event's index.
class AnimationEventReceiver : public core::Behaviour {
 public:
  explicit AnimationEventReceiver(size_t events) : OnAnimationTriggered(events) {}
  CLONEABLE(AnimationEventReceiver)

  std::vector<core::Event<>> OnAnimationTriggered;
  void TriggerEvent(int index);  // nothing happens where there is none

 protected:
  void Awake() override;

 private:
  void OnAnimation(const animation::ClipEvent& event);
};

}  // namespace presentation
