#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class InputEntity;

// A player who let the ball pass has missed the stroke.
class PlayerStrokeFailSystem : public ecs::IExecuteSystem {
 public:
  explicit PlayerStrokeFailSystem(Contexts& contexts);
  void Execute() override;

 private:
  Contexts& _contexts;
  const ecs::Group<InputEntity> _noStrokeInputs;
};

}  // namespace match
