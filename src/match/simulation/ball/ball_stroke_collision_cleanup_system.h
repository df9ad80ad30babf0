#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class GameContext;
class GameEntity;

// Ends the strokes' collisions, which last for one step.
class BallStrokeCollisionCleanupSystem : public ecs::IExecuteSystem {
 public:
  explicit BallStrokeCollisionCleanupSystem(GameContext& gameContext);
  void Execute() override;

 private:
  const ecs::Group<GameEntity> _collisions;
};

}  // namespace match
