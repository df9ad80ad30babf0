#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;

// Whenever a racket meets the ball everyone gets the ball as it is at that tick, though the server may
// simulate many ticks before it sends anything.
class BallStateWatcherSystem : public ecs::IExecuteSystem {
 public:
  explicit BallStateWatcherSystem(Contexts& contexts);
  void Execute() override;

 private:
  void Broadcast(const GameEntity& ball);

  Contexts& _contexts;
  const ecs::Group<GameEntity> _players, _spectators, _collisions;
};

}  // namespace match
