#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
}  // namespace match

namespace presentation {

// Lets characters glide between the steps of the simulation, and closes up on it where it was corrected.
class PlayerMovementVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit PlayerMovementVisualSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  bool WaitsForNextRally(const match::GameEntity& player);

  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _idle, _moving, _reset;
  const ecs::Group<match::GameStateEntity> _points;
  std::set<int32_t> _running;  // since before the point
};

}  // namespace presentation
