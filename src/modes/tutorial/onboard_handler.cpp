#include "modes/tutorial/onboard_handler.h"

#include "match/model/game_state_context.h"

namespace modes {

using enum metagame::Tutorials;

void OnboardHandler::AddStep(match::GameStateEntity& step) {
  step.AddStepIndex(_index++);
  step.AddNext(_index);
}

void OnboardHandler::FinishPointsPractice(const Taken& taken) const {
  if (!_disableStrongShotTutorial) return FinishTutorialStep(V2GameplayStartupTutorial, 0, taken);
  // Doesn't capture `this`, because the match may have ended when the answer comes.
  FinishTutorialStep(V2GameplayStartupTutorial, 0,
                     [finishStep = _finishStep, taken] { finishStep(V2GameplayStartupTutorial, 1, taken); });
}

void OnboardHandler::FinishStrongStrokesPractice(const Taken& taken) const {
  FinishTutorialStep(V2GameplayStartupTutorial, 1, taken);
}

}  // namespace modes
