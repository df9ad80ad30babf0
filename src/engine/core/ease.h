#pragma once

#include "engine/core/enumeration.h"

namespace core {

// How a motion spreads over its time: In begins slowly, Out ends slowly.
ENUM(Ease, uint8_t, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic,
     InOutCubic, InQuart, OutQuart, InOutQuart, InQuint, OutQuint, InOutQuint, InExpo, OutExpo, InOutExpo,
     InCirc, OutCirc, InOutCirc, InBack, OutBack, InOutBack, InElastic, OutElastic, InOutElastic, InBounce,
     OutBounce, InOutBounce)

// From 0 at time 0 to 1 at time 1. Back eases swing beyond the goal by `overshoot`.
float Evaluate(Ease ease, float time, float overshoot = 1.70158f);

}  // namespace core
