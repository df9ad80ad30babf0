#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/routine.h"

namespace ui {

// Says each frame how opaque something should be that comes or goes. One fade at a time: others are ignored
// meanwhile. It takes half of the seconds it is given, which all callers count on.
class ScreenFaderHandler : public core::Behaviour {
 public:
  CLONEABLE(ScreenFaderHandler)
  using Step = std::function<void(float alpha)>;

  // From 1 − targetAlpha to targetAlpha.
  void FadeIn(float fadeTimeSeconds, float targetAlpha, Step fadeStepAction, Step onFadeFinish = nullptr,
              std::function<void()> onFadeCancel = nullptr) {
    Start(-1, fadeTimeSeconds, targetAlpha,
          {std::move(fadeStepAction), std::move(onFadeFinish), std::move(onFadeCancel)});
  }
  void FadeOut(float fadeTimeSeconds, float targetAlpha, Step fadeStepAction, Step onFadeFinish = nullptr,
               std::function<void()> onFadeCancel = nullptr) {
    Start(1, fadeTimeSeconds, targetAlpha,
          {std::move(fadeStepAction), std::move(onFadeFinish), std::move(onFadeCancel)});
  }
  void CancelFade() { _cancelFade = _isFadeRunning; }
  bool IsFadeRunning() const { return _isFadeRunning; }

 protected:
  void OnDisable() override { _isFadeRunning = false; }  // the routine has ended, too

 private:
  struct Calls {
    Step step, finished;
    std::function<void()> cancelled;
  };
  void Start(float direction, float seconds, float targetAlpha, Calls calls);
  core::Routine FadeRoutine(float direction, float seconds, float targetAlpha, Calls calls);

  bool _isFadeRunning = false, _cancelFade = false;
};

}  // namespace ui
