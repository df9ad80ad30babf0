/*
 * Raises the shared "SwitchCameraEvent" with the chosen camera, on each enabling if so configured,
 * or whenever other code calls Trigger.
 */
#pragma once

#include "engine/render/camera.h"
#include "foundation/client/events/scriptable_event.h"

namespace foundation {

// Tells the arena which camera shows it from now on.
class SwitchCameraScriptableEventTrigger : public core::Behaviour {
 public:
  CLONEABLE(SwitchCameraScriptableEventTrigger)
  core::Ref<render::Camera> cameraComponent;
  bool triggerOnEnable = true;

  void Trigger() {
    ScriptableEventInstance<CameraScriptableEvent>("SwitchCameraEvent")
        .Instance->Raise(cameraComponent.Get());
  }

 protected:
  void OnEnable() override {
    if (triggerOnEnable) Trigger();
  }
  // When the camera is cloned together with this trigger, the copy should refer to the cloned
  // camera.
  void OnCloned(const core::Copies& copies) override { copies.Follow(cameraComponent); }
};

}  // namespace foundation
