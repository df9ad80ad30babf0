#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;

// Tells the simulation, once a stroke, how long the local player's ball takes to reach the opponent.
class TimeToOpponentStrikeInputCreatorSystem : public ecs::IExecuteSystem {
 public:
  explicit TimeToOpponentStrikeInputCreatorSystem(Contexts& contexts);
  void Execute() override;

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _strokers;
  const ecs::Group<GameEntity> _balls;
  const ecs::Group<GameEntity> _collisions;
};

}  // namespace match
