/*
 * Steps a fade once per frame as a coroutine, with one flag that turns away a second fade and
 * another that ends a fade early.
 */
#include "ui/kit/fx/screen_fader_handler.h"

#include "engine/core/time.h"

namespace ui {

core::Routine ScreenFaderHandler::Fade(float seconds, float targetAlpha, Step step, Step finish,
                                       std::function<void()> cancel, float direction) {
  if (IsFadeRunning) co_return;
  for (float timer = 0;; timer += core::Time::Delta()) {
    if (timer <= seconds && std::exchange(_cancelFade, false)) {
      IsFadeRunning = false;
      if (cancel) cancel();
      co_return;
    }
    // With `seconds` at 0 the loop ends here, before the division, and `finish` runs without any
    // step.
    if (timer >= seconds) break;
    IsFadeRunning = true;
    timer += core::Time::Delta();
    step(1 - targetAlpha - timer / seconds * direction);
    co_await core::NextFrame();
  }
  IsFadeRunning = false;
  if (finish) finish(targetAlpha);
}

}  // namespace ui
