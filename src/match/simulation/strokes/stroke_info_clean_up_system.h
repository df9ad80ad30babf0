#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class GameContext;
class GameEntity;

// A stroke's record lives for one step.
class StrokeInfoCleanUpSystem : public ecs::IExecuteSystem {
 public:
  explicit StrokeInfoCleanUpSystem(GameContext& gameContext);
  void Execute() override;

 private:
  const ecs::Group<GameEntity> _strokers;
};

}  // namespace match
