#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class InputEntity;

// On clients, begins a stroke when the finger leaves the screen, or when the time for the stroke is up.
class CreateStrokeInfoFromAimSystem : public ecs::IExecuteSystem {
 public:
  explicit CreateStrokeInfoFromAimSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<GameEntity> _aiming;
  const ecs::Group<InputEntity> _touchEnded;
};

}  // namespace match
