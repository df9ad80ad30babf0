/*
 * Lets a timeline raise an event: the clip's factory makes an action for the object bound to the
 * track, and the action raises the event on the first frame after each entry.
 */
#include "foundation/client/events/scriptable_event_clip.h"

#include "foundation/client/events/scriptable_event.h"

namespace foundation {
namespace {

class ScriptableEventAction final : public animation::TimelineAction {
 public:
  // A binding of another type, or none, leaves the event null, and the clip then does nothing.
  explicit ScriptableEventAction(core::Object* binding) : _event(dynamic_cast<ScriptableEvent*>(binding)) {}
  void OnEnter() override { _started = false; }
  void OnFrame(double, double) override {
    // The flag is set before the event is raised, so later frames of the same play stay silent
    // until OnEnter clears it.
    if (_event && !std::exchange(_started, true)) _event->Raise();
  }

 private:
  core::Ref<ScriptableEvent> _event;
  bool _started = false;
};

}  // namespace

animation::TimelineClip ScriptableEventClip(double start, double duration) {
  return {start, duration, [](animation::Timeline&, core::Object* binding) {
            return std::make_unique<ScriptableEventAction>(binding);
          }};
}

}  // namespace foundation
