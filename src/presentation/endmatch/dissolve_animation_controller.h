#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/ref.h"

namespace render {
class Material;
}

namespace presentation {

// Carries an animated value into an image's material.
class DissolveAnimationController : public core::Behaviour {
 public:
  core::Ref<core::SceneObject> imageObject;
  float DissolveValue = 0;  // 1: all gone
  std::string dissolveShaderProperty = "_DissolveThreshold";

 protected:
  void LateUpdate() override;

 private:
  core::Ref<core::SceneObject> _previousImageObject;
  std::shared_ptr<render::Material> _imageMaterial;
};

}  // namespace presentation
