#include "modes/tutorial/onboard_handler.h"

#include "match/model/game_state_context.h"

namespace modes {

using enum metagame::Tutorials;

void OnboardHandler::AddStep(match::GameStateEntity& step) {
  step.AddStepIndex(_index++);
  step.AddNext(_index);
}

void OnboardHandler::FinishPointsPractice() const {
  FinishTutorialStep(V2GameplayStartupTutorial, 0);
  if (_disableStrongShotTutorial) FinishStrongStrokesPractice();
}

void OnboardHandler::FinishStrongStrokesPractice() const { FinishTutorialStep(V2GameplayStartupTutorial, 1); }

}  // namespace modes
