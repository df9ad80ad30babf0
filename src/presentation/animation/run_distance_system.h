#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
}  // namespace match

namespace presentation {

// Tells characters how far they have to run.
class RunDistanceSystem : public ecs::IExecuteSystem {
 public:
  explicit RunDistanceSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _runners;
};

}  // namespace presentation
