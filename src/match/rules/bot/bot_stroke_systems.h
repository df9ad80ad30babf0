#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/simulation/strokes/polar_gaussian_error_stroke_intersection_strategy.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;
class TimeoutEntity;
enum class BotStrokeDecisionType : int32_t;
struct GameplayConfig;
struct GameplayRemoteConfig;

// Strikes when the ball reaches the bot's contact point. The target depends on the bot's configuration and
// the score, the error on the bot's skill, as for players.
class BotPreStrokeInputSystem : public ecs::IExecuteSystem {
 public:
  BotPreStrokeInputSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config,
                          std::shared_ptr<const GameplayRemoteConfig> remoteConfig);
  void Execute() override;

 private:
  void Strike(GameEntity& bot, GameEntity& ball);
  bool StrikesAnyway(GameEntity& bot, const GameEntity& ball);
  BotStrokeDecisionType Decide(GameEntity& bot);
  core::Vector3 ChooseTarget(BotStrokeDecisionType decision, GameEntity& bot);
  core::Vector3 OpponentPosition() const;
  core::Rect TargetArea(const GameEntity& bot) const;

  Contexts& _contexts;
  const std::shared_ptr<const GameplayConfig> _config;
  const std::shared_ptr<const GameplayRemoteConfig> _remoteConfig;
  const PolarGaussianErrorStrokeStrategy _randomStrategy;
  PolarGaussianErrorStrokeIntersectionStrategy _intersectionStrategy;
  const ecs::Group<GameEntity> _bots, _opponents, _balls;
  const ecs::Group<TimeoutEntity> _flights;
  const ecs::Group<GameStateEntity> _gameStates;
};

// Declares that the bot let the ball pass, once the time to strike it has run out.
class BotPreNoStrokeInputSystem : public ecs::IExecuteSystem {
 public:
  BotPreNoStrokeInputSystem(Contexts& contexts, std::shared_ptr<const GameplayRemoteConfig> remoteConfig);
  void Execute() override;

 private:
  Contexts& _contexts;
  const std::shared_ptr<const GameplayRemoteConfig> _remoteConfig;
  const ecs::Group<GameEntity> _strokers;
};

// On the server, players advance only with their inputs. Sends an empty one, to bring the bot to the end of
// its swing.
class BotAfterStrokeSystem : public ecs::IExecuteSystem {
 public:
  explicit BotAfterStrokeSystem(Contexts& contexts);
  void Execute() override;

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _stroked;
};

}  // namespace match
