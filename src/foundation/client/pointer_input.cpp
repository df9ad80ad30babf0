#include "foundation/client/pointer_input.h"

#include "engine/input/input.h"
#include "foundation/client/gamepad_cursor.h"

namespace foundation {

using input::Input;
using input::Touch;

core::Vector2 PointerInput::MousePosition() {
  return GamepadCursor::IsActive() ? GamepadCursor::State().Position : Input::PointerPosition();
}

static bool AnyTouch(int button, bool (*isMeant)(const Touch&)) {
  return button == 0 && std::ranges::any_of(Input::Touches(), isMeant);
}

// The gamepad cursor's clicks are touches, too.
bool PointerInput::GetMouseButton(int button) {
  return AnyTouch(button, [](const Touch& touch) { return !touch.IsOver(); });
}
bool PointerInput::GetMouseButtonDown(int button) {
  return AnyTouch(button, [](const Touch& touch) { return touch.phase == input::TouchPhase::Began; });
}
bool PointerInput::GetMouseButtonUp(int button) {
  return AnyTouch(button, [](const Touch& touch) { return touch.IsOver(); });
}

}  // namespace foundation
