#pragma once

#include "metagame/model/player/tutorials.h"

namespace match {
class GameStateEntity;
}

namespace modes {

// Numbers the steps of a lesson and reports those that are done.
class OnboardHandler {
 public:
  using Taken = std::function<void()>;  // called once the back end has recorded the step; may be null
  using FinishStep = std::function<void(metagame::Tutorials tutorial, int32_t step, const Taken& taken)>;

  explicit OnboardHandler(FinishStep finishStep) : _finishStep(std::move(finishStep)) {}

  void AddStep(match::GameStateEntity& step);  // after those that were added before
  // FinishPointsPractice then also reports the practice of strong strokes as done.
  void DisableStrongShotTutorial() { _disableStrongShotTutorial = true; }

  void FinishTutorialStep(metagame::Tutorials tutorial, int32_t step, const Taken& taken = nullptr) const {
    _finishStep(tutorial, step, taken);
  }
  void FinishPointsPractice(const Taken& taken = nullptr) const;
  void FinishStrongStrokesPractice(const Taken& taken = nullptr) const;

 private:
  const FinishStep _finishStep;
  int32_t _index = 0;
  bool _disableStrongShotTutorial = false;
};

}  // namespace modes
