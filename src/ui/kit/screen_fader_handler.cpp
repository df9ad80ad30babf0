/*
 * Runs a fade as a routine that reports an alpha each frame and ends with either the finished or
 * the cancelled callback. Cancelling only sets a flag, which the routine sees on its next pass.
 */
#include "ui/kit/screen_fader_handler.h"

#include "engine/core/time.h"

namespace ui {

void ScreenFaderHandler::Start(float direction, float seconds, float targetAlpha, Calls calls) {
  if (_isFadeRunning) return;
  _isFadeRunning = true;
  _cancelFade = false;
  if (!StartRoutine(FadeRoutine(direction, seconds, targetAlpha, std::move(calls)))) _isFadeRunning = false;
}

core::Routine ScreenFaderHandler::FadeRoutine(float direction, float seconds, float targetAlpha,
                                              Calls calls) {
  for (float timer = 0; timer < seconds; timer += core::Time::Delta()) {
    if (_cancelFade) {
      _isFadeRunning = false;
      if (calls.cancelled) calls.cancelled();
      co_return;
    }
    timer += core::Time::Delta();
    // A fade in to 1 gives timer / seconds; a fade out to 0 gives 1 - timer / seconds.
    calls.step(1 - targetAlpha - timer / seconds * direction);
    co_await core::NextFrame();
  }
  // Cleared before the callback, so that the callback can start another fade.
  _isFadeRunning = false;
  if (calls.finished) calls.finished(targetAlpha);
}

}  // namespace ui
