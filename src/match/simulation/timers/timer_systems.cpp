#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/timer_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Counts Timers down, in seconds of the frames shown. When a Timer runs out, its entity is marked Expired. In
// the next frame, TimerCleanupSystem removes the mark, or destroys an entity with DestroyWhenExpired.
class TimerSystem : public ecs::IExecuteSystem {
 public:
  explicit TimerSystem(Contexts& contexts)
      : _contexts(contexts),
        _running(contexts.game.GetGroup(GameMatcher::Timer.NoneOf(GameMatcher::Expired))) {}

  void Execute() override {
    for (GameEntity& entity : _running) {
      float& time = entity.timer().Time;
      time -= _contexts.time.FrameStep;
      if (time > 0) continue;
      entity.isExpired(true);
      entity.RemoveTimer();
    }
  }

 private:
  const Contexts& _contexts;
  const ecs::Group<GameEntity> _running;
};

class TimerCleanupSystem : public ecs::IExecuteSystem {
 public:
  explicit TimerCleanupSystem(Contexts& contexts)
      : _toDestroy(contexts.game.GetGroup(
            GameMatcher::AllOf(GameMatcher::Expired, GameMatcher::DestroyWhenExpired))),
        _toKeep(contexts.game.GetGroup(GameMatcher::Expired.NoneOf(GameMatcher::DestroyWhenExpired))) {}

  void Execute() override {
    for (GameEntity& entity : _toDestroy) entity.Destroy();
    for (GameEntity& entity : _toKeep) entity.isExpired(false);
  }

 private:
  const ecs::Group<GameEntity> _toDestroy;
  const ecs::Group<GameEntity> _toKeep;
};

}  // namespace

// Registers timers, clocks, and the system that watches the timers.
void RegisterTimerSystems(SystemRegistry& registry) {
  REGISTER_SYSTEMS(registry, RegisterClockSystems, RegisterTimeoutHealthSystem);
  AddSystem<TimerSystem>(registry);
  AddSystem<TimerCleanupSystem>(registry);
}

}  // namespace match
