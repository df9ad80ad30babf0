/*
 * Takes one-step marks off the game state again. Three small systems each hold a group of the
 * states that carry one mark and clear it there, so that a system reacting to the mark doesn't
 * meet the same order twice.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/contexts.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/systems/add_system.h"

// StartRally, RetryServe and ThrowMissed are orders that exist for one step, until the flow runs again.
namespace match {

namespace {

class StartRallyCleanupSystem : public ecs::IExecuteSystem {
 public:
  explicit StartRallyCleanupSystem(Contexts& contexts)
      : _startRally(contexts.gameState.GetGroup(GameStateMatcher::StartRally)) {}

  void Execute() override {
    for (GameStateEntity& state : _startRally) state.RemoveStartRally();
  }

 private:
  const ecs::Group<GameStateEntity> _startRally;
};

// Listed after StartRallyCleanupSystem at the head of the flow, before the systems that may order
// a new serve.
class RetryServeCleanupSystem : public ecs::IExecuteSystem {
 public:
  explicit RetryServeCleanupSystem(Contexts& contexts)
      : _retryServe(contexts.gameState.GetGroup(GameStateMatcher::RetryServe)) {}

  void Execute() override {
    for (GameStateEntity& state : _retryServe) state.RemoveRetryServe();
  }

 private:
  const ecs::Group<GameStateEntity> _retryServe;
};

// This one isn't part of the GameStateCleanupSystems feature. The flow lists it after
// StrokeTimeoutSystem and before FlightOutcomeSystem, so the systems ahead of it still see the
// mark.
class ThrowMissedCleanupSystem : public ecs::IExecuteSystem {
 public:
  explicit ThrowMissedCleanupSystem(Contexts& contexts)
      : _throwMissed(contexts.gameState.GetGroup(GameStateMatcher::ThrowMissed)) {}

  void Execute() override {
    for (GameStateEntity& state : _throwMissed) state.isThrowMissed(false);
  }

 private:
  const ecs::Group<GameStateEntity> _throwMissed;
};

}  // namespace

void RegisterGameStateCleanupSystems(SystemRegistry& registry) {
  AddSystems<StartRallyCleanupSystem, RetryServeCleanupSystem, ThrowMissedCleanupSystem>(registry);
}

}  // namespace match
