/*
 * Each tick sorts into busy or idle: one timer in either the timeout or the game state group is
 * enough for busy. A busy tick ends the current run in each TimeoutsHealth component, and an idle
 * one lengthens it. The record of the longest run and its first tick survives these resets.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/timeouts_health_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/timeout_context.h"
#include "match/model/timeout_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Remembers the longest run of ticks without a running timer. A server's match always waits for some timer:
// without one, it may be stuck.
class TimeoutHealthSystem : public ecs::IExecuteSystem {
 public:
  explicit TimeoutHealthSystem(Contexts& contexts)
      : _globalClocks(
            contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Clock, GameMatcher::GlobalClock))),
        _gameStateTimers(contexts.gameState.GetGroup(GameStateMatcher::FixedTimer)),
        _timeoutTimers(contexts.timeout.GetGroup(TimeoutMatcher::FixedTimer)),
        _healths(contexts.timeout.GetGroup(TimeoutMatcher::TimeoutsHealth)) {}

  void Execute() override {
    const bool busy = !_timeoutTimers.IsEmpty() || !_gameStateTimers.IsEmpty();
    for (TimeoutEntity& entity : _healths) {
      TimeoutsHealthComponent& health = entity.timeoutsHealth();
      if (busy) {
        health.TicksUnhealthy = 0;
        continue;
      }
      // The start tick is read while the counter is still 0, so it is the first idle tick itself.
      // It must come before the increment below.
      if (health.TicksUnhealthy == 0)
        health.TicksUnhealthyGlobalTickBegin = _globalClocks.Single().clock().Tick;
      // Strictly greater, so a later run of equal length leaves the earlier start in place. With a
      // record of 3, a run that begins at tick 100 sets the record to 4 at tick 103, and each
      // further idle tick raises it.
      if (++health.TicksUnhealthy > health.MaxTicksUnhealthy) {
        health.MaxTicksUnhealthy = health.TicksUnhealthy;
        health.MaxUnhealthyGlobalTickBegin = health.TicksUnhealthyGlobalTickBegin;
      }
    }
  }

 private:
  const ecs::Group<GameEntity> _globalClocks;
  const ecs::Group<GameStateEntity> _gameStateTimers;
  const ecs::Group<TimeoutEntity> _timeoutTimers;
  const ecs::Group<TimeoutEntity> _healths;
};

}  // namespace

void RegisterTimeoutHealthSystem(SystemRegistry& registry) { AddSystem<TimeoutHealthSystem>(registry); }

}  // namespace match
