#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
class InputEntity;
}  // namespace match

namespace presentation {

// Between two strokes the local player's aim disc lies at his feet.
class LocalPlayerTrajectoryTargetVisualFeetPositionSystem : public ecs::IExecuteSystem {
 public:
  explicit LocalPlayerTrajectoryTargetVisualFeetPositionSystem(match::Contexts& contexts);
  void Execute() override;

 protected:
  const ecs::Group<match::GameEntity> _discs, _savedStrokes;

 private:
  const ecs::Group<match::GameEntity> _pending;
  const ecs::Group<match::InputEntity> _strokes;
};

// With his stroke it jumps to where that aims.
class LocalPlayerTrajectoryTargetVisualStrokePositionSystem
    : public LocalPlayerTrajectoryTargetVisualFeetPositionSystem {
 public:
  explicit LocalPlayerTrajectoryTargetVisualStrokePositionSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _aiming;
};

class LocalPlayerTrajectoryTargetVisibilitySystem : public ecs::IExecuteSystem {
 public:
  explicit LocalPlayerTrajectoryTargetVisibilitySystem(match::Contexts& contexts);
  void Execute() override;

 private:
  static bool IsWanted(const match::GameEntity& player, const match::GameEntity& ball);

  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _balls, _discs;
};

// The opponent's disc always lies at his feet, and shows only while a ball comes to him.
class RemotePlayerTrajectoryTargetVisualPositionSystem : public ecs::IExecuteSystem {
 public:
  explicit RemotePlayerTrajectoryTargetVisualPositionSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _discs, _pending;
};

class RemotePlayerTrajectoryTargetVisibilitySystem : public ecs::IExecuteSystem {
 public:
  explicit RemotePlayerTrajectoryTargetVisibilitySystem(match::Contexts& contexts);
  void Execute() override;

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _balls, _discs;
};

}  // namespace presentation
