#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
}  // namespace match

namespace presentation {

// A new rally: nobody rejoices any more.
class CelebrationRemoveSystem : public ecs::IExecuteSystem {
 public:
  explicit CelebrationRemoveSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _winners;
  const ecs::Group<match::GameStateEntity> _starts;
};

}  // namespace presentation
