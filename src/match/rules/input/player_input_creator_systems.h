#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;
class InputEntity;

// Tosses the ball at the serving player's touch.
class PlayerThrowInputCreatorSystem : public ecs::IExecuteSystem {
 public:
  explicit PlayerThrowInputCreatorSystem(Contexts& contexts);
  void Execute() override;

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _players, _balls;
  const ecs::Group<InputEntity> _touchBegan;
  const ecs::Group<GameStateEntity> _serveStarts;
};

// The local player receives every ball that the opponent has struck.
class ReceiveBallInputCreateSystem : public ecs::IExecuteSystem {
 public:
  explicit ReceiveBallInputCreateSystem(Contexts& contexts);
  void Execute() override;

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _players, _balls;
};

// Marks the step's inputs with their rally: the server ignores those of another one.
class RallyIdentifierInputSystem : public ecs::IExecuteSystem {
 public:
  explicit RallyIdentifierInputSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<InputEntity> _inputs;
  const ecs::Group<GameStateEntity> _counters;
};

}  // namespace match
