#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;

// The server is an ordinary player once his serve is in play. After a let or a fault he serves again.
class CleanServeSystem : public ecs::IExecuteSystem {
 public:
  explicit CleanServeSystem(Contexts& contexts);
  void Execute() override;

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _servers;
  const ecs::Group<GameEntity> _collisions;
};

}  // namespace match
