/*
 * Declares the system that advances the elapsed time of runs; it keeps the contexts to read the
 * scaled step on each call.
 */
#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;

// Lets the runs' time pass.
class PlayerParametricTimeSystem : public ecs::IExecuteSystem {
 public:
  explicit PlayerParametricTimeSystem(Contexts& contexts);
  void Execute() override;

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _runners;
};

}  // namespace match
