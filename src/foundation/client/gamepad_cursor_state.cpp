/*
 * Advances the cursor by one sample per step: it first decides whether the cursor is in use, then
 * moves it, then handles the button and finally the hiding. The button's rules need the visibility
 * of the previous step, so that order matters.
 */
#include "foundation/client/gamepad_cursor_state.h"

namespace foundation {

using core::Vector2;

static bool IsQuiet(const GamepadCursorState::Sample& sample) {
  constexpr float kStill = 1e-10f;
  return !sample.Pressed && sample.Move.SqrMagnitude() < kStill && sample.Scroll.SqrMagnitude() < kStill;
}

Vector2 GamepadCursorState::ApplyDeadZone(Vector2 stick) {
  const float length = stick.Magnitude();
  if (length <= StickDeadZone) return {};
  const float way = (std::min(length, 1.f) - StickDeadZone) / (1 - StickDeadZone);
  // Squaring makes small deflections finer: a stick at 0.6 is halfway past the dead zone and gives
  // a length of 0.25.
  return stick * (way * way / length);
}

// The position is kept, so the cursor reappears where it was.
void GamepadCursorState::Reset() {
  IsActive = IsVisible = IsDown = WentDown = WentUp = false;
  Scroll = {};
}

void GamepadCursorState::Step(const Sample& sample, float seconds, Vector2 screen) {
  const bool isQuiet = IsQuiet(sample);
  if (!IsActive) {
    if (isQuiet || sample.RealPointerUsed) return Reset();
    IsActive = true;
    _idleTime = 0;
    if (!std::exchange(_hasPosition, true)) Position = screen / 2;
    _waitForRelease = sample.Pressed;
  } else if (!IsDown && (sample.RealPointerUsed || !sample.HasGamepad)) {
    // Not reached while the button is down: the release must first be seen as WentUp, or the touch
    // would never end.
    return Reset();
  }

  Position += sample.Move * (screen.y * CursorSpeed * core::Clamp(seconds, 0, MaxDeltaTime));
  Position = {core::Clamp(Position.x, 0, std::max(0.f, screen.x - 1)),
              core::Clamp(Position.y, 0, std::max(0.f, screen.y - 1))};

  if (!sample.Pressed)
    _waitForRelease = false;
  else if (!IsDown && !IsVisible)
    _waitForRelease = true;
  const bool wasDown = IsDown;
  IsDown = sample.Pressed && !_waitForRelease;
  WentDown = IsDown && !wasDown;
  WentUp = wasDown && !IsDown;

  _idleTime = isQuiet ? _idleTime + seconds : 0;
  IsVisible = IsDown || _idleTime < HideDelay;
  Scroll = sample.Scroll;
}

}  // namespace foundation
