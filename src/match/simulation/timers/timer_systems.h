#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/simulation/systems/system_registry.h"

namespace match {

class Contexts;
class GameEntity;

// A Timer counts the seconds of the shown frames. Its entity is Expired from the frame in which it runs out
// until this feature runs in the next one; then the mark goes, or the whole entity with DestroyWhenExpired.
class TimerSystem : public ecs::IExecuteSystem {
 public:
  explicit TimerSystem(Contexts& contexts);
  void Execute() override;

 private:
  const Contexts& _contexts;
  const ecs::Group<GameEntity> _running;
};

class TimerCleanupSystem : public ecs::IExecuteSystem {
 public:
  explicit TimerCleanupSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<GameEntity> _toDestroy;
  const ecs::Group<GameEntity> _toKeep;
};

// Timers, clocks, and the watch over them.
void RegisterTimerSystems(SystemRegistry& registry);

}  // namespace match
