#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;

// Gives each stroke of a player new random rolls. The players' seeds never meet.
class PlayerStrokeSeedSystem : public ecs::IExecuteSystem {
 public:
  explicit PlayerStrokeSeedSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<GameEntity> _players;
  const ecs::Group<GameEntity> _strokers;
};

}  // namespace match
