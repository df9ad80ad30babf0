#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class InputEntity;
class TimeoutEntity;

// Frees receivers whose time to strike has passed.
class LockedMovementRemoveSystem : public ecs::IExecuteSystem {
 public:
  explicit LockedMovementRemoveSystem(Contexts& contexts);
  void Execute() override;

 private:
  Contexts& _contexts;
  const ecs::Group<InputEntity> _strokeInputs;
  const ecs::Group<TimeoutEntity> _expired;
};

}  // namespace match
