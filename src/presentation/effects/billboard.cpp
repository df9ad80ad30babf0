#include "presentation/effects/billboard.h"

#include "engine/core/transform.h"
#include "engine/render/camera.h"

namespace presentation {

void Billboard::Start() {
  if (const render::Camera* camera = LookTransform ? nullptr : render::Camera::Main())
    LookTransform = &camera->GetTransform();
}

void Billboard::LateUpdate() {
  if (LookTransform) GetTransform().SetRotation(core::Quaternion::LookRotation(LookTransform->Forward()));
}

}  // namespace presentation
