#pragma once

namespace presentation {

inline constexpr int kInputGroundLayer = 8;  // of what takes taps

}  // namespace presentation
