#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/vector.h"

namespace ui {

// Shifts and scales the pattern of the tiled image on its object. The image always covers its parent.
class VFXTilingScaleController : public core::Behaviour {
 public:
  CLONEABLE(VFXTilingScaleController)
  core::Vector2 tiling = core::Vector2::One;  // how many tiles take the space of one
  core::Vector2 offset;                       // in tiles

 protected:
  void LateUpdate() override;
};

}  // namespace ui
