#pragma once

#include "engine/core/event.h"
#include "engine/core/scene_object.h"
#include "engine/render/device.h"
#include "foundation/client/quality_wrapper.h"

namespace render {
class Camera;
}

namespace foundation {

// Hides its object if the remote settings call it too costly for this device.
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

// Hides its object if the graphics card can't draw many copies at once, as it would be too slow there.
class HideWithoutInstancing : public core::Behaviour {
 public:
  CLONEABLE(HideWithoutInstancing)

 protected:
  void Start() override { GetObject().SetActive(render::Device::SupportsInstancing); }
};

// Belongs beside a camera. Shows something to that camera alone.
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
