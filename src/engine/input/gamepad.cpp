/*
 * Keeps one shared gamepad whose sticks, triggers and held buttons change as soon as they are
 * reported, while presses and releases gather until Advance shows them for one frame.
 */
#include "engine/input/gamepad.h"

namespace input {

Gamepad& Gamepad::The() {
  static Gamepad gamepad;
  return gamepad;
}

const Gamepad* Gamepad::Current() { return The()._isConnected ? &The() : nullptr; }

void Gamepad::ReportConnected(bool isConnected) {
  // Also drops presses and releases not yet shown, so a held button vanishes without WasReleased.
  The() = {};
  The()._isConnected = isConnected;
}

void Gamepad::ReportSticks(core::Vector2 left, core::Vector2 right) { The()._sticks = {left, right}; }

void Gamepad::ReportTriggers(float left, float right) {
  constexpr float click = 0.5f;
  The()._triggers = {left, right};
  ReportButton(GamepadButton::LeftTrigger, left > click);
  ReportButton(GamepadButton::RightTrigger, right > click);
}

void Gamepad::ReportButton(GamepadButton button, bool isDown) {
  Gamepad& gamepad = The();
  const size_t index = Index(button);
  // Repeated reports, such as further trigger movement beyond 0.5, make no second press.
  if (gamepad._down[index] == isDown) return;
  gamepad._down.set(index, isDown);
  (isDown ? gamepad._newPressed : gamepad._newReleased).set(index);
}

void Gamepad::Advance() {
  The()._pressed = std::exchange(The()._newPressed, {});
  The()._released = std::exchange(The()._newReleased, {});
}

}  // namespace input
