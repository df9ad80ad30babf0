#pragma once

#include "engine/core/routine.h"

namespace ui {

// Fades whatever its caller gives the alpha to, one thing at a time.
//
//   StartRoutine(_fader.FadeIn(1, 1, [this](float alpha) { _darkness->color.a = alpha; }));
class ScreenFaderHandler {
 public:
  using Step = std::function<void(float alpha)>;
  bool IsFadeRunning = false;

  // From 1 − targetAlpha upwards or downwards, by 1 over the time; the last call has the target itself. Time
  // counts double. Nothing happens while another fade runs. The handler must outlive them.
  core::Routine FadeIn(float seconds, float targetAlpha, Step step, Step finish = nullptr,
                       std::function<void()> cancel = nullptr) {
    return Fade(seconds, targetAlpha, std::move(step), std::move(finish), std::move(cancel), -1);
  }
  core::Routine FadeOut(float seconds, float targetAlpha, Step step, Step finish = nullptr,
                        std::function<void()> cancel = nullptr) {
    return Fade(seconds, targetAlpha, std::move(step), std::move(finish), std::move(cancel), 1);
  }
  void CancelFade() { _cancelFade = true; }  // with its next step; the next fade, if none runs

 private:
  core::Routine Fade(float seconds, float targetAlpha, Step step, Step finish, std::function<void()> cancel,
                     float direction);
  bool _cancelFade = false;
};

}  // namespace ui
