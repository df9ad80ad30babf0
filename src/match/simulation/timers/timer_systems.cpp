#include "match/simulation/timers/timer_systems.h"

#include "match/model/components/timer_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/timers/clock_systems.h"
#include "match/simulation/timers/timeout_health_system.h"

namespace match {

TimerSystem::TimerSystem(Contexts& contexts)
    : _contexts(contexts),
      _running(contexts.game.GetGroup(GameMatcher::Timer.NoneOf(GameMatcher::Expired))) {}

void TimerSystem::Execute() {
  for (GameEntity& entity : _running) {
    float& time = entity.timer().Time;
    time -= _contexts.time.FrameStep;
    if (time > 0) continue;
    entity.isExpired(true);
    entity.RemoveTimer();
  }
}

TimerCleanupSystem::TimerCleanupSystem(Contexts& contexts)
    : _toDestroy(
          contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Expired, GameMatcher::DestroyWhenExpired))),
      _toKeep(contexts.game.GetGroup(GameMatcher::Expired.NoneOf(GameMatcher::DestroyWhenExpired))) {}

void TimerCleanupSystem::Execute() {
  for (GameEntity& entity : _toDestroy) entity.Destroy();
  for (GameEntity& entity : _toKeep) entity.isExpired(false);
}

void RegisterTimerSystems(SystemRegistry& registry) {
  AddSystem<TimerSystem>(registry);
  AddSystem<TimerCleanupSystem>(registry);
  AddSystem<TimeoutHealthSystem>(registry);
  RegisterClockSystems(registry);
}

}  // namespace match
