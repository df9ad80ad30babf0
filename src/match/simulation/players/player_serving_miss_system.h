#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;

// Takes back a serve that the server failed to hit.
class PlayerServingMissSystem : public ecs::IExecuteSystem {
 public:
  explicit PlayerServingMissSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<GameEntity> _balls;
  const ecs::Group<GameEntity> _players;
};

}  // namespace match
