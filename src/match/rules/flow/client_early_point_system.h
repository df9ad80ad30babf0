#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/team.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;

// Shows a point, a fault or a let as soon as the ball's flight leaves no doubt, ahead of the server's word.
class ClientEarlyPointSystem : public ecs::IExecuteSystem {
 public:
  explicit ClientEarlyPointSystem(Contexts& contexts);
  void Execute() override;

 private:
  struct BallState;
  BallState GetBallState(const GameEntity& ball) const;

  // True when they have decided.
  bool JudgeValidBall(GameStateEntity& local, const BallState& ball) const;
  bool JudgeInvalidBall(GameStateEntity& local, const GameStateEntity& rules, const BallState& ball) const;

  Contexts& _contexts;
  const ecs::Group<GameStateEntity> _localStates;
  const ecs::Group<GameStateEntity> _rules;
  const ecs::Group<GameEntity> _localReceivers;
  const ecs::Group<GameEntity> _validBalls;
  const ecs::Group<GameEntity> _invalidBalls;
};

}  // namespace match
