#include "modes/tutorial/sequence_systems.h"

#include "match/model/components/next_component.h"
#include "match/model/contexts.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace modes {

using match::GameStateEntity;
using StepMatcher = match::GameStateMatcher;

static ecs::Group<GameStateEntity> FinishedSteps(match::Contexts& contexts) {
  return contexts.gameState.GetGroup(
      StepMatcher::AllOf(StepMatcher::StepIndex, StepMatcher::Current, StepMatcher::Finished));
}

CompleteCleanupSystem::CompleteCleanupSystem(match::Contexts& contexts)
    : _complete(contexts.gameState.GetGroup(
          StepMatcher::AllOf(StepMatcher::StepIndex, StepMatcher::Current, StepMatcher::Complete))) {}

void CompleteCleanupSystem::Execute() {
  for (GameStateEntity& step : _complete) step.Destroy();
}

StartCleanupSystem::StartCleanupSystem(match::Contexts& contexts)
    : _starting(contexts.gameState.GetGroup(StepMatcher::AllOf(StepMatcher::StepIndex, StepMatcher::Start))) {
}

void StartCleanupSystem::Execute() {
  for (GameStateEntity& step : _starting) {
    step.isStart(false);
    step.isCurrent(true);
  }
}

NextOnboardingSystem::NextOnboardingSystem(match::Contexts& contexts)
    : _gameState(contexts.gameState), _finished(FinishedSteps(contexts)) {}

void NextOnboardingSystem::Execute() {
  for (GameStateEntity& step : _finished) {
    if (!step.hasNext())
      step.isComplete(true);
    else
      for (GameStateEntity& next : _gameState.GetEntitiesWithStepIndex(step.next().Index)) next.isStart(true);
  }
}

FinishedCleanupSystem::FinishedCleanupSystem(match::Contexts& contexts)
    : _finished(FinishedSteps(contexts)) {}

void FinishedCleanupSystem::Execute() {
  for (GameStateEntity& step : _finished) {
    if (step.isComplete())
      step.isFinished(false);
    else
      step.Destroy();
  }
}

void RegisterSequenceSystems(match::SystemRegistry& registry) {
  static const match::FeatureOrder features[] = {
      {"SequenceSystems",
       "Sequence Systems",
       {"CompleteCleanupSystem", "StartCleanupSystem", "NextOnboardingSystem", "FinishedCleanupSystem"}}};
  RegisterFeatures(registry, features);
  match::AddSystem<CompleteCleanupSystem>(registry);
  match::AddSystem<StartCleanupSystem>(registry);
  match::AddSystem<NextOnboardingSystem>(registry);
  match::AddSystem<FinishedCleanupSystem>(registry);
}

}  // namespace modes
