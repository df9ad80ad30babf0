#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;

// Marks the player who awaits the serve, until a ball is on its way.
class ServeReceiverStateSystem : public ecs::IExecuteSystem {
 public:
  explicit ServeReceiverStateSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<GameStateEntity> _service;
  const ecs::Group<GameEntity> _players;
  const ecs::Group<GameEntity> _receivers;
};

}  // namespace match
