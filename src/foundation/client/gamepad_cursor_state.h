#pragma once

#include "engine/core/vector.h"

namespace foundation {

// How a gamepad moves a cursor: who is in charge, where it stands, whether it shows and clicks.
class GamepadCursorState {
 public:
  static constexpr float StickDeadZone = 0.2f;
  static constexpr float CursorSpeed = 0.75f;  // screen heights a second
  static constexpr float MaxDeltaTime = 0.05f;
  static constexpr float HideDelay = 1.5f;

  struct Sample {
    core::Vector2 Move, Scroll;  // the sticks without their dead zones
    bool Pressed = false, HasGamepad = false;
    bool RealPointerUsed = false;  // the player took the mouse or touched the screen
  };

  static core::Vector2 ApplyDeadZone(core::Vector2 stick);
  void Step(const Sample& sample, float seconds, core::Vector2 screen);

  bool IsActive = false;                                  // instead of mouse and fingers
  bool IsVisible = false;                                 // hides when idle
  core::Vector2 Position;                                 // pixels from the lower left
  bool IsDown = false, WentDown = false, WentUp = false;  // its click button
  core::Vector2 Scroll;

 private:
  void Reset();

  bool _hasPosition = false;
  bool _waitForRelease = false;  // the press only showed the cursor
  float _idleTime = 0;
};

}  // namespace foundation
