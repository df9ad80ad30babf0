#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;

// After the intermission that follows a fault or a let, orders another serve.
class EndServeSystem : public ecs::IExecuteSystem {
 public:
  explicit EndServeSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<GameStateEntity> _retry;
  const ecs::Group<GameEntity> _servers;
};

// After the intermission that follows a point, orders the next rally or ends the game.
class EndRallySystem : public ecs::IExecuteSystem {
 public:
  explicit EndRallySystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<GameStateEntity> _rallyEnd;
  const ecs::Group<GameStateEntity> _scores;
};

// Numbers serves and rallies from 0: the first one comes after this system and isn't counted.
class RallyCounterSystem : public ecs::IExecuteSystem {
 public:
  explicit RallyCounterSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<GameStateEntity> _rallies;
  const ecs::Group<GameStateEntity> _serves;
  const ecs::Group<GameStateEntity> _counters;
};

}  // namespace match
