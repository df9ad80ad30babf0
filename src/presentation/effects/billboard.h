#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/ref.h"

namespace presentation {

// Faces the same way as the camera, which so sees it from the front.
class Billboard : public core::Behaviour {
 public:
  core::Ref<core::Transform> LookTransform;  // the main camera, unless somebody sets it

 protected:
  void Start() override;
  void LateUpdate() override;
};

}  // namespace presentation
