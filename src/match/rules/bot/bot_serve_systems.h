#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;
class TimeoutEntity;
struct GameplayConfig;

// Tosses the ball a moment after the serve's time has begun.
class BotPreThrowInputSystem : public ecs::IExecuteSystem {
 public:
  BotPreThrowInputSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config);
  void Execute() override;

 private:
  Contexts& _contexts;
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<GameEntity> _servers, _balls;
  const ecs::Group<GameStateEntity> _serves;
};

// Turns to the ball in the step in which the opponent's stroke sends it off.
class BotPreReceiveBallInputSystem : public ecs::IExecuteSystem {
 public:
  explicit BotPreReceiveBallInputSystem(Contexts& contexts);
  void Execute() override;

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _bots, _balls;
  const ecs::Group<TimeoutEntity> _strokes;
};

// Reports how long the opponent has until the bot's ball is there.
class BotPreTimeToOpponentStrikelInputSystem : public ecs::IExecuteSystem {
 public:
  explicit BotPreTimeToOpponentStrikelInputSystem(Contexts& contexts);
  void Execute() override;

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _strokers, _players, _balls, _collisions;
};

}  // namespace match
