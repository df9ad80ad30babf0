#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;

// Tired players react and recover more slowly.
class PlayerAgilityUpdateSystem : public ecs::IExecuteSystem {
 public:
  explicit PlayerAgilityUpdateSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<GameEntity> _players;
};

}  // namespace match
