#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;
class InputEntity;
class TimeoutEntity;
struct GameplayConfig;

// The server has only so long to strike the serve: Serve and a FixedTimer on the game state.

class ServeTimeoutCreateSystem : public ecs::IExecuteSystem {
 public:
  ServeTimeoutCreateSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config);
  void Execute() override;

 private:
  int32_t GetServeTimeout() const;  // in steps

  const Contexts& _contexts;
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<GameStateEntity> _service;
  const ecs::Group<GameStateEntity> _tutorialOpponentMatch;
  const ecs::Group<GameEntity> _servers;
  const ecs::Group<GameEntity> _bots;
};

// Stops the timer when the serve is struck, or the point decided otherwise.
class ServeTimeoutCancelSystem : public ecs::IExecuteSystem {
 public:
  explicit ServeTimeoutCancelSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<InputEntity> _strokes;
  const ecs::Group<GameStateEntity> _serves;
  const ecs::Group<GameStateEntity> _decidedServes;
};

// A serve that never came is a fault, the second one the opponent's point.
class ServeTimeoutSystem : public ecs::IExecuteSystem {
 public:
  explicit ServeTimeoutSystem(Contexts& contexts);
  void Execute() override;

 private:
  Contexts& _contexts;
  const ecs::Group<GameStateEntity> _missedServes;
  const ecs::Group<TimeoutEntity> _flights;
};

}  // namespace match
