#pragma once

#include "engine/core/event.h"
#include "engine/core/scene_object.h"
#include "engine/render/device.h"
#include "foundation/client/quality_wrapper.h"

namespace render {
class Camera;
}

namespace foundation {

// Hides what the online services find too costly for this device.
class RemoteConfigObjectDisabler : public core::Behaviour {
 public:
  CLONEABLE(RemoteConfigObjectDisabler)
  explicit RemoteConfigObjectDisabler(int32_t id = 0) : id(id) {}
  int32_t id;

 protected:
  void Start() override {
    if (QualityWrapper::ShouldDisableObject(id)) GetObject().SetActive(false);
  }
};

// For what would be too slow on a graphics card that can't draw many copies at once.
class HideWithoutInstancing : public core::Behaviour {
 public:
  CLONEABLE(HideWithoutInstancing)

 protected:
  void Start() override { GetObject().SetActive(render::Device::SupportsInstancing); }
};

// Beside a camera: shows something to that camera alone.
class VisibleDuringRenderSetter : public core::Behaviour {
 public:
  void SetTargetVisibleCallback(std::function<void(bool visible)> callback);

 protected:
  void Awake() override;

 private:
  void Show(render::Camera&) { Set(true); }
  void Hide(render::Camera&) { Set(false); }
  void Set(bool visible) const {
    if (_callback) _callback(visible);
  }
  std::function<void(bool)> _callback;
};

}  // namespace foundation
