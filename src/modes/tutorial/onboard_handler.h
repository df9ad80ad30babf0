#pragma once

#include "metagame/model/player/tutorials.h"

namespace match {
class GameStateEntity;
}

namespace modes {

// Numbers the steps of a lesson and reports those that are done.
class OnboardHandler {
 public:
  using Taken = std::function<void()>;  // the back end has it; may be null
  using FinishStep = std::function<void(metagame::Tutorials tutorial, int32_t step, const Taken& taken)>;

  explicit OnboardHandler(FinishStep finishStep) : _finishStep(std::move(finishStep)) {}

  void AddStep(match::GameStateEntity& step);  // after those that were added before
  void DisableStrongShotTutorial() {
    _disableStrongShotTutorial = true;
  }  // it counts as done with the points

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
