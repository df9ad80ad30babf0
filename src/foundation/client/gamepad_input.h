#pragma once

#include "engine/input/gamepad.h"

namespace foundation {

// The whole game reads the gamepad through this.
struct GamepadInput {
  static inline bool Enabled = true;  // the online services may switch it off
  static const input::Gamepad* Current() { return Enabled ? input::Gamepad::Current() : nullptr; }
};

}  // namespace foundation
