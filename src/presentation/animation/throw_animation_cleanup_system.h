#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
}  // namespace match

namespace presentation {

// The toss ends when racket and ball meet.
class ThrowAnimationCleanupSystem : public ecs::IExecuteSystem {
 public:
  explicit ThrowAnimationCleanupSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _struck;
};

}  // namespace presentation
