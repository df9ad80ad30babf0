#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
}  // namespace match

namespace presentation {

// A ball out of reach: the character stops and looks after it.
class GiveUpVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit GiveUpVisualSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _players, _ballMachines;
};

}  // namespace presentation
