#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
}  // namespace match

namespace presentation {

// A ball that leaves the court goes on as a body that bounces off the arena, until the next point.
class BallPhysicsEnableSystem : public ecs::IExecuteSystem {
 public:
  explicit BallPhysicsEnableSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  bool LeavesCourt(const match::GameEntity& ball) const;

  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _balls, _receivers;
  const ecs::Group<match::GameStateEntity> _rules;
};

class BallPhysicsDisableSystem : public ecs::IExecuteSystem {
 public:
  explicit BallPhysicsDisableSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _balls;
  const ecs::Group<match::GameStateEntity> _starts;
};

}  // namespace presentation
