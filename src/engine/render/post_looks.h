#pragma once

#include "engine/render/material.h"

namespace render {

// Passes of the post stage that are more than blurring. Each look has several, chosen by _Pass: a shader's
// first draw is dear. Pictures are drawn with AddFilter.

enum class LightPass : uint8_t { Color, Alpha, Shrink, Grow, Curve, Add, Show, Glow };
const Look& LightFilter();

enum class LensPass : uint8_t { Gather, Line, Spiral, Mix, Show };
const Look& LensFilter();

const Look& ColorFilter();  // with the ring

}  // namespace render
