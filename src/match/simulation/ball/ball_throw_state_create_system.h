#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class InputEntity;
struct GameplayConfig;

// Tosses the ball for a serve, and plans the stroke that meets it.
class BallThrowStateCreateSystem : public ecs::IExecuteSystem {
 public:
  BallThrowStateCreateSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config);
  void Execute() override;

 private:
  void Throw(GameEntity& ball, const GameEntity& thrower, int32_t tick) const;

  Contexts& _contexts;
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<InputEntity> _throwInputs;
  const ecs::Group<GameEntity> _balls;
};

}  // namespace match
