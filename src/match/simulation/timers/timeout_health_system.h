#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;
class TimeoutEntity;

// A server's match always waits for some timer. Where none runs it may be stuck: remembers the longest run of
// such ticks.
class TimeoutHealthSystem : public ecs::IExecuteSystem {
 public:
  explicit TimeoutHealthSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<GameEntity> _globalClocks;
  const ecs::Group<GameStateEntity> _gameStateTimers;
  const ecs::Group<TimeoutEntity> _timeoutTimers;
  const ecs::Group<TimeoutEntity> _healths;
};

}  // namespace match
