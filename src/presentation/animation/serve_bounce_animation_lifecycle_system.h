#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
}  // namespace match

namespace presentation {

// A server who waits bounces the ball, again and again.
class ServeBounceAnimationLifecycleSystem : public ecs::IExecuteSystem {
 public:
  explicit ServeBounceAnimationLifecycleSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _busy, _waiting, _bouncing;
  const ecs::Group<match::GameStateEntity> _interruptions;
};

}  // namespace presentation
