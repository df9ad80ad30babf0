#pragma once

#include "engine/core/event.h"
#include "engine/core/vector.h"

namespace match {

enum class TouchPhase : int32_t { Began, Moved, Stationary, Ended, Canceled };

// One sample of a swipe, in screen pixels from the bottom left.
struct RawInput {
  TouchPhase Phase = TouchPhase::Began;
  core::Vector2 StartPosition, Position;
  float DeltaTime = 0;  // seconds since the swipe's previous sample
  float Time = 0;
};

// Where a match's gestures come from: the player's finger, or a script that plays.
class ISwipeSource {
 public:
  virtual ~ISwipeSource() = default;

  // Removes and returns the waiting samples that are for this step, newest first. A swipe's first and last
  // sample never come together.
  virtual std::vector<RawInput> Consume() = 0;

  core::Event<core::Vector2> Tapped, DoubleTapped;
};

}  // namespace match
