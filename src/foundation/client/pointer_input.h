#pragma once

#include "engine/core/vector.h"

namespace foundation {

// One pointer: the gamepad's cursor while that is in charge, else the mouse or the finger. Button 0 is a
// touch; the others never go down.
struct PointerInput {
  static core::Vector2 MousePosition();  // pixels from the lower left
  static bool GetMouseButton(int button);
  static bool GetMouseButtonDown(int button);
  static bool GetMouseButtonUp(int button);
};

}  // namespace foundation
