#include "presentation/input/gamepad_move_stick.h"

#include "foundation/client/gamepad_cursor.h"
#include "foundation/client/gamepad_input.h"

namespace presentation {

bool GamepadMoveStick::SteersPlayer() const { return foundation::GamepadCursor::Suppressed; }

core::Vector2 GamepadMoveStick::Deflection() const {
  const input::Gamepad* gamepad = foundation::GamepadInput::Current();
  return gamepad ? gamepad->LeftStick() : core::Vector2();
}

}  // namespace presentation
