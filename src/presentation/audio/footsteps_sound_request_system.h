#pragma once

#include "engine/core/event.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace core {
class SceneObject;
}
namespace match {
class Contexts;
class GameStateEntity;
}  // namespace match

namespace presentation {

// The players' feet tell when they meet the ground.
class FootstepsSoundRequestSystem : public ecs::ISystem {
 public:
  explicit FootstepsSoundRequestSystem(match::Contexts& contexts);

 private:
  void OnStep(core::SceneObject& character, int32_t playerId) const;

  match::Contexts& _contexts;
  const ecs::Group<match::GameStateEntity> _terrains;
  std::vector<core::Connection> _steps;
};

}  // namespace presentation
