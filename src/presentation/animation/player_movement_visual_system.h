#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
}  // namespace match

namespace presentation {

// Lets characters glide between the steps of the simulation, and closes up on it where it was corrected.
class PlayerMovementVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit PlayerMovementVisualSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _idle, _moving, _reset;
};

}  // namespace presentation
