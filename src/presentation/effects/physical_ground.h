#pragma once

namespace presentation {

inline constexpr int kInputGroundLayer = 8;  // the layer of the ground that takes taps

}  // namespace presentation
