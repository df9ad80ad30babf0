#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/color.h"

namespace render {
class Texture;
}

namespace presentation {

// Gives the people in the stands the light that is baked into what they sit before.
class AudienceTint : public core::Behaviour {
 public:
  CLONEABLE(AudienceTint)
  float upOffset = 1, rayCastDist = 1;             // from a seat up, then backwards, in metres
  core::Ref<core::SceneObject> collidersToEnable;  // the stands; their meshes say in uv2 where their light is
  std::shared_ptr<render::Texture> lightmap;

  void AssignColorFromLightmaps();
  void ClearTintColors();

 protected:
  void Start() override { AssignColorFromLightmaps(); }
};

}  // namespace presentation
