#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/timer_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// A Timer counts the seconds of the shown frames. Its entity is Expired from the frame in which it runs out
// until this feature runs in the next one; then the mark goes, or the whole entity with DestroyWhenExpired.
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

// Timers, clocks, and the watch over them.
void RegisterTimerSystems(SystemRegistry& registry) {
  REGISTER_SYSTEMS(registry, RegisterClockSystems, RegisterTimeoutHealthSystem);
  AddSystem<TimerSystem>(registry);
  AddSystem<TimerCleanupSystem>(registry);
}

}  // namespace match
