#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;

// Restarts a player's run where he stands when his stroke's animation ends.
class PlayerRecoverSystem : public ecs::IExecuteSystem {
 public:
  explicit PlayerRecoverSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<GameEntity> _strikers;
};

}  // namespace match
