#include "match/rules/flow/game_state_cleanup_systems.h"

#include "match/model/contexts.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"

namespace match {

StartRallyCleanupSystem::StartRallyCleanupSystem(Contexts& contexts)
    : _startRally(contexts.gameState.GetGroup(GameStateMatcher::StartRally)) {}

void StartRallyCleanupSystem::Execute() {
  for (GameStateEntity& state : _startRally) state.RemoveStartRally();
}

RetryServeCleanupSystem::RetryServeCleanupSystem(Contexts& contexts)
    : _retryServe(contexts.gameState.GetGroup(GameStateMatcher::RetryServe)) {}

void RetryServeCleanupSystem::Execute() {
  for (GameStateEntity& state : _retryServe) state.RemoveRetryServe();
}

ThrowMissedCleanupSystem::ThrowMissedCleanupSystem(Contexts& contexts)
    : _throwMissed(contexts.gameState.GetGroup(GameStateMatcher::ThrowMissed)) {}

void ThrowMissedCleanupSystem::Execute() {
  for (GameStateEntity& state : _throwMissed) state.isThrowMissed(false);
}

}  // namespace match
