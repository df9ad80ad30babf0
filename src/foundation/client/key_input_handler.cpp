/*
 * Polls the back and menu keys once per Update and calls the matching handler. A screen sets the
 * handlers through AndroidKeyInput. If "back" was released but has no handler, "menu" isn't tried.
 */
#include "foundation/client/key_input_handler.h"

#include "engine/core/frame.h"
#include "engine/input/input.h"
#include "engine/ui/input_field.h"
#include "foundation/client/gamepad_input.h"

namespace foundation {

using input::Input;

void KeyInputHandler::Update() {
  // Shared by all KeyInputHandler objects, and cleared at the end of the frame.
  static bool isKept = false;
  static const core::Connection step =
      core::Frame::Add(core::Phase::EndOfFrame, "kept keys", [] { isKept = false; });
  if (isKept) return;
  const input::Gamepad* gamepad = GamepadInput::Current();
  const bool isBack = (Input::WasReleased(input::Key::Back) && !ui::InputField::HasBackKey()) ||
                      (gamepad && gamepad->WasReleased(input::GamepadButton::East));
  // A copy, because the handler may subscribe others.
  const auto handler = isBack ? EscapeKeyUp : Input::WasReleased(input::Key::Menu) ? MenuKeyUp : nullptr;
  if (!handler) return;
  isKept = ConsumesKeys;
  handler();
}

void AndroidKeyInput::Subscribe(std::function<void()> onBackKeyPress, std::function<void()> onMenuKeyPress) {
  // Replaces both handlers, so only the last subscriber is called.
  _inputHandler->EscapeKeyUp = std::move(onBackKeyPress);
  _inputHandler->MenuKeyUp = std::move(onMenuKeyPress);
}

}  // namespace foundation
