#include "engine/render/light.h"

#include "engine/core/scene_object.h"

namespace render {

std::vector<Light*>& Light::Running() {
  static std::vector<Light*> running;
  return running;
}

const Light* Light::Sun() { return Running().empty() ? nullptr : Running().front(); }

core::Vector3 Light::Towards() const { return -GetTransform().Forward(); }

void Light::SetTowards(core::Vector3 direction) {
  GetTransform().SetRotation(core::Quaternion::LookRotation(-direction));
}

}  // namespace render
