#pragma once

#include "engine/core/vector.h"

namespace foundation {

// The game's one pointer: the gamepad's cursor while that is in use, else the mouse or a finger. Button 0 is
// a touch; other buttons are never down.
struct PointerInput {
  static core::Vector2 MousePosition();  // pixels from the lower left
  static bool GetMouseButton(int button);
  static bool GetMouseButtonDown(int button);
  static bool GetMouseButtonUp(int button);
};

}  // namespace foundation
