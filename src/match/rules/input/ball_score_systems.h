#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class InputEntity;
struct GameplayConfig;

// How good the ball is for whoever strikes it next: the serve's accuracy at the toss, what the receiver makes
// of the ball at the receive.
class BallScoreSystem : public ecs::IExecuteSystem {
 public:
  explicit BallScoreSystem(Contexts& contexts);
  void Execute() override;

 private:
  void Serve(GameEntity& ball, int32_t server) const;
  void Receive(GameEntity& ball, int32_t receiver) const;

  Contexts& _contexts;
  const ecs::Group<GameEntity> _balls;
  const ecs::Group<InputEntity> _throws, _receives;
};

// A caught ball has the score that the catch gives it.
class BallScoreOverrideSystem : public ecs::IExecuteSystem {
 public:
  explicit BallScoreOverrideSystem(Contexts& contexts);
  void Execute() override;

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _balls;
  const ecs::Group<InputEntity> _throws, _receives;
};

// Buffs of the receiver's strings and character raise the score.
class BallScoreStringBufferSystem : public ecs::IExecuteSystem {
 public:
  BallScoreStringBufferSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config);
  void Execute() override;

 private:
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<GameEntity> _receivers, _balls;
};

}  // namespace match
