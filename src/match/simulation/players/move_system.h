/*
 * Declares the system that turns taps into runs; it keeps a reference to the contexts, which must
 * therefore outlive it.
 */
#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;

// Sends players where they tapped.
class MoveSystem : public ecs::IExecuteSystem {
 public:
  explicit MoveSystem(Contexts& contexts);
  void Execute() override;

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _players;
  const ecs::Group<GameStateEntity> _rules;
};

}  // namespace match
