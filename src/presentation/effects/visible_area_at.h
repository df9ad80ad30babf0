#pragma once

#include "engine/core/vector.h"

namespace render {
class Camera;
}

namespace presentation {

// The part of the world that a camera sees at the depth of a point. For signs that float beside things and
// keep their size in the picture.
struct VisibleAreaAt {
  VisibleAreaAt(const render::Camera& camera, core::Vector3 point);

  // Returns where a sign of this size lies entirely in the view, as near as possible to `middle`. With a
  // width of 0, it may stick out at the sides.
  core::Vector3 Inside(core::Vector3 middle, core::Vector2 size) const;

  core::Vector3 Center, Right, Up;
  core::Vector2 Size;
};

}  // namespace presentation
