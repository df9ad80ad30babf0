#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class GameContext;
class GameEntity;

// Hands the computed stroke back to the player's aim.
class FillAimWithStrokeInfoSystem : public ecs::IExecuteSystem {
 public:
  explicit FillAimWithStrokeInfoSystem(GameContext& gameContext);
  void Execute() override;

 private:
  const ecs::Group<GameEntity> _aiming;
};

}  // namespace match
