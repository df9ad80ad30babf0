#include "foundation/client/scene/scene_visibility.h"

#include "engine/render/camera.h"

namespace foundation {

void VisibleDuringRenderSetter::SetTargetVisibleCallback(std::function<void(bool visible)> callback) {
  _callback = std::move(callback);
  Set(false);
}

void VisibleDuringRenderSetter::Awake() {
  auto* camera = GetObject().Get<render::Camera>();
  if (!camera) return;
  camera->BeforeCulling.Add<&VisibleDuringRenderSetter::Show>(this);
  camera->AfterRendering.Add<&VisibleDuringRenderSetter::Hide>(this);
}

}  // namespace foundation
