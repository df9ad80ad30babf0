#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
}  // namespace match

namespace presentation {

// Swings the racket, and returns to other things after it.
class StrokeAnimationSystem : public ecs::IExecuteSystem {
 public:
  explicit StrokeAnimationSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _strikers;
};

}  // namespace presentation
