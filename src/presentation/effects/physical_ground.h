#pragma once

namespace presentation {

inline constexpr const char* kInputGroundTag = "InputGround";  // of what takes taps

}  // namespace presentation
