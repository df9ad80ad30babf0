#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class GameContext;
class GameEntity;

// One step after its stroke a served ball is no longer being served. Runs before the collisions go.
class BallServingCleanupSystem : public ecs::IExecuteSystem {
 public:
  explicit BallServingCleanupSystem(GameContext& gameContext);
  void Execute() override;

 private:
  GameContext& _gameContext;
  const ecs::Group<GameEntity> _collisions;
};

}  // namespace match
