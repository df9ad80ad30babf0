#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameContext;
class GameEntity;
struct TargetHitEventComponent;
}  // namespace match

// Where a struck ball bounces first, it hits a target or misses them all. Systems hear of it in the same step:
// the target's entity has a TargetHitEvent, or there is one with a TargetMissEvent.
namespace modes {

class GroundTargetCollisionSystem : public ecs::IExecuteSystem {
 public:
  explicit GroundTargetCollisionSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  match::GameEntity* FindTarget(const match::GameEntity& ball) const;  // null: it missed
  void AddTargetHitEvent(match::GameEntity& target);
  void AddTargetMissEvent();

  match::GameContext& _game;
  const ecs::Group<match::GameEntity> _targets, _balls, _scores, _strokes;
};

// What is seen and heard of a hit. It depends on what the drill counts.
class TargetHitEventAnimationSystem : public ecs::IExecuteSystem {
 public:
  explicit TargetHitEventAnimationSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  void ShowPoints(const match::TargetHitEventComponent& hit) const;
  void Encourage(const match::TargetHitEventComponent& hit) const;
  void ShowStrongShots(const match::TargetHitEventComponent& hit, int32_t score) const;

  match::GameContext& _game;
  const ecs::Group<match::GameEntity> _hits, _visuals, _plainVisuals, _targetScores, _countingScores,
      _strongScores, _strokes;
};

class TargetEventCleanupSystem : public ecs::IExecuteSystem {
 public:
  explicit TargetEventCleanupSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _hits, _misses;
};

}  // namespace modes
