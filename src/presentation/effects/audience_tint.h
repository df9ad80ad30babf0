#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/color.h"

namespace render {
class Texture;
}

namespace presentation {

// Gives the people in the stands the baked light of what is behind their seats.
class AudienceTint : public core::Behaviour {
 public:
  CLONEABLE(AudienceTint)
  float upOffset = 1, rayCastDist = 1;             // from a seat up, then backwards, in metres
  core::Ref<core::SceneObject> collidersToEnable;  // the stands, with lightmap coordinates in their uv2
  std::shared_ptr<render::Texture> lightmap;

  void AssignColorFromLightmaps();
  void ClearTintColors();

 protected:
  void Start() override { AssignColorFromLightmaps(); }
};

}  // namespace presentation
