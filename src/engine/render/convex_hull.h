#pragma once

#include "engine/core/vector.h"

namespace render {

// The outer triangles around some points, clockwise as seen from outside. Points inside take no part. Empty when all
// points lie in one plane.
std::vector<std::array<uint32_t, 3>> ConvexHull(std::span<const core::Vector3> points);

}  // namespace render
