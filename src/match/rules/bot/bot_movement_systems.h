#pragma once

#include "engine/core/vector.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;
struct GameplayConfig;

// Decides, each time the bot starts jogging, whether it walks by itself or is sent somewhere, and acts a tick
// later.
class BotPreMoveOnWalkSystem : public ecs::IExecuteSystem {
 public:
  BotPreMoveOnWalkSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config);
  void Execute() override;

 private:
  void Decide();
  void Act();
  void Forget();
  std::optional<core::Vector3> FastWalk(const GameEntity& bot, GameEntity& settings);
  std::optional<core::Vector3> AdvanceToNet(const GameEntity& bot);

  Contexts& _contexts;
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<GameEntity> _undecided, _due, _decided, _jogging, _waitingPlayers, _balls;
  const ecs::Group<GameStateEntity> _gameStates;
};

// Moves the bot a little while it waits for a serve.
class BotPreMoveOnServeReceiveSystem : public ecs::IExecuteSystem {
 public:
  explicit BotPreMoveOnServeReceiveSystem(Contexts& contexts);
  void Execute() override;

 private:
  void Decide();
  void Act();

  Contexts& _contexts;
  const ecs::Group<GameEntity> _undecided, _due, _decided, _waitingBots;
  const ecs::Group<GameStateEntity> _endsOfPoint, _gameStates;
};

}  // namespace match
