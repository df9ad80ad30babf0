#pragma once

#include "ui/framework/view.h"

namespace ui {

// Moves another object to the screens' scene. That object is still shown, hidden and destroyed together with
// the one that this component is on.
class ChildDetachUpdater : public core::Behaviour {
 public:
  explicit ChildDetachUpdater(core::SceneObject* targetObject) : _targetObject(targetObject) {}

 protected:
  void Awake() override {
    if (_targetObject) View::RootScene().Take(*_targetObject);
  }
  void OnEnable() override { Show(true); }
  void OnDisable() override { Show(false); }
  void OnDestroy() override {
    if (_targetObject) _targetObject->Destroy();
  }

 private:
  void Show(bool isActive) {
    if (_targetObject) _targetObject->SetActive(isActive);
  }
  const core::Ref<core::SceneObject> _targetObject;
};

}  // namespace ui
