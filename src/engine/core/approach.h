#pragma once

namespace core {

// For what nears its target by a share of the remaining way in each frame. Returns the share for a frame of
// `seconds`, if it is `share` at 60 frames a second, so that the movement looks alike at any frame rate.
inline float ShareOfWay(float share, float seconds) { return 1 - std::pow(1 - share, seconds * 60); }

}  // namespace core
