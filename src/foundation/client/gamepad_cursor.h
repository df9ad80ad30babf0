#pragma once

#include "foundation/client/gamepad_cursor_state.h"

namespace foundation {

// Drives the screens with a gamepad: the left stick moves a cursor, the lower face button clicks, the right
// stick scrolls what lies under the cursor. Widgets see the cursor as an ordinary touch.
class GamepadCursor {
 public:
  static constexpr int TouchId = 100;

  static void CreateInstance();  // call once, when the program has its window
  static void End();

  static const GamepadCursorState& State();
  static bool IsActive() { return State().IsActive; }
  static float HeightPixels();

  static inline bool Suppressed = false;  // ignores the gamepad: in matches its stick moves the player
};

}  // namespace foundation
