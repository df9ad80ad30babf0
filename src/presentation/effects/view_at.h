#pragma once

#include "engine/core/vector.h"

namespace render {
class Camera;
}

namespace presentation {

// What a camera sees at the depth of a point: for signs that float beside things and keep their size in the
// picture.
struct ViewAt {
  ViewAt(const render::Camera& camera, core::Vector3 point);

  // Moves a sign of this size, given by its middle, up, down and aside until it lies in the view. A width of
  // 0 may stick out at the sides.
  core::Vector3 Inside(core::Vector3 middle, core::Vector2 size) const;

  core::Vector3 Center, Right, Up;
  core::Vector2 Size;
};

}  // namespace presentation
