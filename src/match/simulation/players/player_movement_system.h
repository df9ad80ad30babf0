#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;

// Puts players where their runs have taken them, and ends the runs that have arrived.
class PlayerMovementSystem : public ecs::IExecuteSystem {
 public:
  explicit PlayerMovementSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<GameEntity> _runners;
};

}  // namespace match
