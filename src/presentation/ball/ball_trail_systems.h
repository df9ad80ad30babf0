#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
class ReceivePositionWaitTimer;
struct StrokingComponent;
}  // namespace match

namespace presentation {

// A slow ball, one in the hand and one that touched the net leave no trail.
class BallDisableTrailSystem : public ecs::IExecuteSystem {
 public:
  explicit BallDisableTrailSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _resting, _flying;
};

// Each stroke begins a trail by its force.
class BallStrokeCollisionVisualTrailSystem : public ecs::IExecuteSystem {
 public:
  // The timer measures how long the opponent's reply takes to arrive; there may be none.
  BallStrokeCollisionVisualTrailSystem(match::Contexts& contexts,
                                       std::shared_ptr<match::ReceivePositionWaitTimer> timer);
  void Execute() override;

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _collisions, _previews;
  const std::shared_ptr<match::ReceivePositionWaitTimer> _timer;
};

// Racket and ball throw sparks where they meet.
class BallStrokeContactVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit BallStrokeContactVisualSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  void PlaySpark(const match::GameEntity& ball, const match::StrokingComponent& stroke);

  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _balls;
};

// The same for balls that a machine throws.
class BallMachineVisualTrailSystem : public ecs::IExecuteSystem {
 public:
  explicit BallMachineVisualTrailSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _launches, _balls;
};

}  // namespace presentation
