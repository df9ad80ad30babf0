#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class TimeoutEntity;

// What the server decides for players whose inputs didn't come in time.

// Lets the ball pass when its flight is over and the player hasn't said what to do.
class NoStrokeCreateOnTimeoutSystem : public ecs::IExecuteSystem {
 public:
  explicit NoStrokeCreateOnTimeoutSystem(Contexts& contexts);
  void Execute() override;

 private:
  Contexts& _contexts;
  const ecs::Group<TimeoutEntity> _flights;
  const ecs::Group<GameEntity> _strikers;
};

// Lets the player receive the ball from where they stand.
class ReceivePositionCreateOnTimeoutSystem : public ecs::IExecuteSystem {
 public:
  explicit ReceivePositionCreateOnTimeoutSystem(Contexts& contexts);
  void Execute() override;

 private:
  Contexts& _contexts;
  const ecs::Group<TimeoutEntity> _timeouts;
};

}  // namespace match
