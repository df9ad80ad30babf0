#pragma once

#include "engine/core/scene.h"
#include "ui/framework/view.h"

namespace ui {

// Moves something out of its object, to the top of the screens' scene, where it still comes and goes with it.
class ChildDetachUpdater : public core::Behaviour {
 public:
  explicit ChildDetachUpdater(core::SceneObject* targetObject = nullptr) : targetObject(targetObject) {}
  core::Ref<core::SceneObject> targetObject;

 protected:
  void Awake() override {
    if (!targetObject) return;
    targetObject->GetTransform().SetParent(nullptr);
    View::RootScene().Take(*targetObject);
  }
  void OnEnable() override { SetTargetActive(true); }
  void OnDisable() override { SetTargetActive(false); }
  void OnDestroy() override {
    if (targetObject) targetObject->Destroy();
  }

 private:
  void SetTargetActive(bool active) const {
    if (targetObject) targetObject->SetActive(active);
  }
};

}  // namespace ui
