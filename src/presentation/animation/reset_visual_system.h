#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
}  // namespace match

namespace presentation {

// Clears what is left of the last rally.
class ResetVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit ResetVisualSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _characters;
  const ecs::Group<match::GameStateEntity> _starts;
};

}  // namespace presentation
