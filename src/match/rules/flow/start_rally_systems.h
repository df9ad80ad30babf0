#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;

// Orders the first rally. Guided matches begin without one and ask for it later.
class StartRallyWhenGameStartsSystem : public ecs::IExecuteSystem {
 public:
  explicit StartRallyWhenGameStartsSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<GameStateEntity> _startGame;
  const ecs::Group<GameStateEntity> _delayedStart;
};

// Gives the serve to its player and clears what the last rally left.
class StartRallySystem : public ecs::IExecuteSystem {
 public:
  explicit StartRallySystem(Contexts& contexts);
  void Execute() override;

 private:
  Contexts& _contexts;
  const ecs::Group<GameStateEntity> _startRally;
  const ecs::Group<GameStateEntity> _scores;
  const ecs::Group<GameEntity> _players;
};

// The same player serves once more.
class RetryServeSystem : public ecs::IExecuteSystem {
 public:
  explicit RetryServeSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<GameStateEntity> _retryServe;
  const ecs::Group<GameEntity> _servers;
  const ecs::Group<GameEntity> _players;
};

}  // namespace match
