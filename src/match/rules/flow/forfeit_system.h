#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;

// A player who forfeits ends the game for the other team.
class ForfeitSystem : public ecs::IExecuteSystem {
 public:
  explicit ForfeitSystem(Contexts& contexts);
  void Execute() override;

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _players;
  const ecs::Group<GameStateEntity> _running;
};

}  // namespace match
