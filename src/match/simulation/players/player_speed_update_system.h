/*
 * Declares the system that recalculates players' speed from their character's base speed and their
 * current movement handicap.
 */
#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;

// Tired players run slower.
class PlayerSpeedUpdateSystem : public ecs::IExecuteSystem {
 public:
  explicit PlayerSpeedUpdateSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<GameEntity> _players;
};

}  // namespace match
