#pragma once

#include "foundation/client/gamepad_cursor_state.h"

namespace foundation {

// Drives the screens with a gamepad: the left stick moves a cursor, the lower face button clicks, the right
// stick scrolls what lies below. It touches the screen like a finger, so widgets needn't know.
class GamepadCursor {
 public:
  static constexpr int TouchId = 100;

  static void CreateInstance();  // once, when the program has its window
  static void End();

  static const GamepadCursorState& State();
  static bool IsActive() { return State().IsActive; }
  static float HeightPixels();

  static inline bool Suppressed = false;  // reads no gamepad: in matches the stick moves the player
};

}  // namespace foundation
