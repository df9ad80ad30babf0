#pragma once

#include "engine/render/material.h"

namespace render {

// Shaders for those passes of the post stage that do more than blur. Draw them with AddFilter. As a shader's
// first draw is expensive, each look covers several passes; its value _Pass selects one.

enum class LightPass : uint8_t { Color, Alpha, Shrink, Grow, Curve, Add, Show, Glow };
const Look& LightFilter();

enum class LensPass : uint8_t { Gather, Line, Spiral, Mix, Show };
const Look& LensFilter();

const Look& ColorFilter();  // also draws the ring of HitDistortion

}  // namespace render
