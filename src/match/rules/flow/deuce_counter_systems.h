#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;

// On the client, for the music: how many steps a point has been shown at a level score just before the end.
class DeuceCounterSystem : public ecs::IExecuteSystem {
 public:
  explicit DeuceCounterSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<GameStateEntity> _points;
  const ecs::Group<GameEntity> _counters;
};

class DeuceCounterResetSystem : public ecs::IExecuteSystem {
 public:
  explicit DeuceCounterResetSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<GameStateEntity> _startRally;
  const ecs::Group<GameEntity> _counters;
};

}  // namespace match
