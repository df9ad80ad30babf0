#pragma once

#include "engine/core/vector.h"

namespace render {

// Returns the triangles around some points, clockwise as seen from outside. Empty if all lie in one plane.
std::vector<std::array<uint32_t, 3>> ConvexHull(std::span<const core::Vector3> points);

}  // namespace render
