#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/event.h"
#include "engine/core/vector.h"

namespace input {

// North, East, South and West are the face buttons, by their position.
ENUM(GamepadButton, uint8_t, South, East, West, North, LeftShoulder, RightShoulder, LeftTrigger, RightTrigger,
     LeftStick, RightStick, Select, Start, Up, Down, Left, Right)

// The gamepad that the player uses: of several, the one whose button was pressed last.
class Gamepad {
 public:
  static const Gamepad* Current();  // null when none is connected

  core::Vector2 LeftStick() const { return _sticks[0]; }  // right and up are positive, up to 1
  core::Vector2 RightStick() const { return _sticks[1]; }
  float LeftTrigger() const { return _triggers.x; }  // how far it is pulled, from 0 to 1
  float RightTrigger() const { return _triggers.y; }
  bool IsDown(GamepadButton button) const { return _down[Index(button)]; }
  bool WasPressed(GamepadButton button) const { return _pressed[Index(button)]; }  // since the last frame
  bool WasReleased(GamepadButton button) const { return _released[Index(button)]; }

  // Devices and scripts report here, at any time.
  static void ReportConnected(bool isConnected);  // releases all buttons and sticks
  static void ReportSticks(core::Vector2 left, core::Vector2 right);
  static void ReportTriggers(float left, float right);
  static void ReportButton(GamepadButton button, bool isDown);

  // Asks for a rumble that replaces the last one. `low` drives the slow, strong motor, `high` the fast, weak
  // one, both from 0 to 1.
  static inline core::Event<float /*low*/, float /*high*/, float /*seconds*/> Rumble;

 private:
  friend class Input;
  static size_t Index(GamepadButton button) { return static_cast<size_t>(button); }
  static void Advance();  // called when a frame begins
  static Gamepad& The();

  bool _isConnected = false;
  std::array<core::Vector2, 2> _sticks;
  core::Vector2 _triggers;
  std::bitset<16> _down, _pressed, _released, _newPressed, _newReleased;
};

}  // namespace input
