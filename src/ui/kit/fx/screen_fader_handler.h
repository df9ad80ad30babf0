#pragma once

#include "engine/core/routine.h"

namespace ui {

// Runs one fade at a time. The caller applies the alpha that each step passes.
//
//   StartRoutine(_fader.FadeIn(1, 1, [this](float alpha) { _darkness->color.a = alpha; }));
class ScreenFaderHandler {
 public:
  using Step = std::function<void(float alpha)>;
  bool IsFadeRunning = false;

  // The first alpha that `step` gets is 1 − targetAlpha. From there, the alpha rises (FadeIn) or falls
  // (FadeOut) by 1. At the end, `finish` gets targetAlpha. A fade takes only half of `seconds`. No-op while
  // another fade runs. The handler must outlive its routines.
  core::Routine FadeIn(float seconds, float targetAlpha, Step step, Step finish = nullptr,
                       std::function<void()> cancel = nullptr) {
    return Fade(seconds, targetAlpha, std::move(step), std::move(finish), std::move(cancel), -1);
  }
  core::Routine FadeOut(float seconds, float targetAlpha, Step step, Step finish = nullptr,
                        std::function<void()> cancel = nullptr) {
    return Fade(seconds, targetAlpha, std::move(step), std::move(finish), std::move(cancel), 1);
  }
  // Ends the running fade at its next step. If no fade is running, the next one ends at once.
  void CancelFade() { _cancelFade = true; }

 private:
  core::Routine Fade(float seconds, float targetAlpha, Step step, Step finish, std::function<void()> cancel,
                     float direction);
  bool _cancelFade = false;
};

}  // namespace ui
