#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class InputEntity;

// These systems remove what exists for one step only, and swipes.

// Ends swipes when the finger leaves the screen, or when one has become a stroke.
class SwipeCleanupSystem : public ecs::IExecuteSystem {
 public:
  explicit SwipeCleanupSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<InputEntity> _ends;
  const ecs::Group<GameEntity> _swipes;
};

// Destroys the step's inputs, except those that wait for their tick.
class InputCleanupSystem : public ecs::IExecuteSystem {
 public:
  explicit InputCleanupSystem(Contexts& contexts);
  void Execute() override;

 private:
  Contexts& _contexts;
};

class AimCleanupSystem : public ecs::IExecuteSystem {
 public:
  explicit AimCleanupSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<GameEntity> _aiming, _outOfTime;
  const ecs::Group<InputEntity> _touchEnded;
};

class StrokeInputTimeoutCleanupSystem : public ecs::IExecuteSystem {
 public:
  explicit StrokeInputTimeoutCleanupSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<GameEntity> _outOfTime;
};

class StrokeCollisionHolderCleanupSystem : public ecs::IExecuteSystem {
 public:
  explicit StrokeCollisionHolderCleanupSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<GameEntity> _collisions;
};

}  // namespace match
