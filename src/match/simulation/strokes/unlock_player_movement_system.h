#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class TimeoutEntity;

// Lets the practising player move again once the lock's time is up.
class UnlockPlayerMovementSystem : public ecs::IExecuteSystem {
 public:
  explicit UnlockPlayerMovementSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<GameEntity> _locked;
  const ecs::Group<TimeoutEntity> _expired;
};

}  // namespace match
