#pragma once

namespace core {

// Returns the share of the remaining way that something covers in a frame of `seconds`, if it covers `share`
// of it in each frame at 60 frames a second. So the movement looks alike at any frame rate.
inline float ShareOfWay(float share, float seconds) { return 1 - std::pow(1 - share, seconds * 60); }

}  // namespace core
