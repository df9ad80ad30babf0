#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class InputEntity;

// Remembers which way players go to meet the ball: after the stroke they run out that way.
class PlayerRecoverMovementCreateSystem : public ecs::IExecuteSystem {
 public:
  explicit PlayerRecoverMovementCreateSystem(Contexts& contexts);
  void Execute() override;

 private:
  Contexts& _contexts;
  const ecs::Group<InputEntity> _receiveInputs;
};

}  // namespace match
