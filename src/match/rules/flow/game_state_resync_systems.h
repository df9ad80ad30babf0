#pragma once

#include "match/ecs/group.h"
#include "match/ecs/reactive_system.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;
class InputEntity;

// Clients get the game state when something in it changed that they must know of.
class GameStateWatcherSystem : public ecs::ReactiveSystem<GameStateEntity> {
 public:
  explicit GameStateWatcherSystem(Contexts& contexts);

 protected:
  bool Filter(GameStateEntity& entity) override;
  void ExecuteOn(const std::vector<GameStateEntity*>& states) override;

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _players;
  const ecs::Group<GameEntity> _spectators;
};

// And when they ask for it.
class GameStatePreResyncSystem : public ecs::IExecuteSystem {
 public:
  explicit GameStatePreResyncSystem(Contexts& contexts);
  void Execute() override;

 private:
  Contexts& _contexts;
  const ecs::Group<InputEntity> _requests;
};

}  // namespace match
