#pragma once

#include "engine/core/vector.h"

namespace foundation {

// The state of the gamepad's cursor: whether it is in use, where it is, whether it is visible and clicks.
class GamepadCursorState {
 public:
  static constexpr float StickDeadZone = 0.2f;
  static constexpr float CursorSpeed = 0.75f;  // screen heights a second
  static constexpr float MaxDeltaTime = 0.05f;
  static constexpr float HideDelay = 1.5f;

  struct Sample {
    core::Vector2 Move, Scroll;  // the sticks' positions without dead zones
    bool Pressed = false, HasGamepad = false;
    bool RealPointerUsed = false;  // the player took the mouse or touched the screen
  };

  static core::Vector2 ApplyDeadZone(core::Vector2 stick);
  void Step(const Sample& sample, float seconds, core::Vector2 screen);

  bool IsActive = false;                                  // in use instead of mouse and fingers
  bool IsVisible = false;                                 // hides when idle
  core::Vector2 Position;                                 // pixels from the lower left
  bool IsDown = false, WentDown = false, WentUp = false;  // the click button
  core::Vector2 Scroll;

 private:
  void Reset();

  bool _hasPosition = false;
  bool _waitForRelease = false;  // a press that only made the cursor visible isn't a click
  float _idleTime = 0;
};

}  // namespace foundation
