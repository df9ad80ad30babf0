#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;

// Nobody runs once the match has ended.
class PlayerEndMatchMovementSystem : public ecs::IExecuteSystem {
 public:
  explicit PlayerEndMatchMovementSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<GameEntity> _runners;
  const ecs::Group<GameStateEntity> _endedGames;
};

}  // namespace match
