#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class InputEntity;

// Turns the clockable players' approved inputs for their present tick into those that are simulated.
class ServerPlayerInputCreatorSystem : public ecs::IExecuteSystem {
 public:
  explicit ServerPlayerInputCreatorSystem(Contexts& contexts);
  void Execute() override;

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _players;
};

// The same for a ball that is simulated without its players.
class ServerBallInputCreatorSystem : public ecs::IExecuteSystem {
 public:
  explicit ServerBallInputCreatorSystem(Contexts& contexts);
  void Execute() override;

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _balls;
  const ecs::Group<InputEntity> _strokes, _throws, _receivedBalls;
};

// Ends the inputs of a simulated tick. Boosters and times to the opponent's strike last for the whole server
// step.
class ServerInputCleanupSystem : public ecs::IExecuteSystem {
 public:
  explicit ServerInputCleanupSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<InputEntity> _inputs;
};

}  // namespace match
