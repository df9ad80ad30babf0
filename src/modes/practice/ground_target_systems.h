#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/stroke_strength.h"

namespace match {
class Contexts;
class GameContext;
class GameEntity;
class GameStateContext;
struct TargetHitEventComponent;
}  // namespace match

// Where a struck ball bounces first, it hits a target or misses them all. Systems learn this in the same
// step: the target's entity has a TargetHitEvent, or there is a new entity with a TargetMissEvent.
namespace modes {

// What else a lesson demands of hits. A service of the match.
struct TargetScoreRule {
  std::vector<match::StrokeStrength> Allowed;  // others miss, and the player hears why; empty: all score
  bool ShowsOut = false;                       // shows "Out" even in drills without points
};

class GroundTargetCollisionSystem : public ecs::IExecuteSystem {
 public:
  explicit GroundTargetCollisionSystem(match::Contexts& contexts,
                                       std::shared_ptr<const TargetScoreRule> rule = nullptr);
  void Execute() override;

 private:
  match::GameEntity* FindTarget(const match::GameEntity& ball) const;  // null: it missed
  void AddTargetHitEvent(match::GameEntity& target);
  bool RejectWithAdvice(const match::GameEntity& target);  // true if it doesn't count; tells the player why
  void AddTargetMissEvent();

  match::GameContext& _game;
  match::GameStateContext& _gameState;
  const std::shared_ptr<const TargetScoreRule> _rule;
  const ecs::Group<match::GameEntity> _targets, _balls, _scores, _strokes;
};

// Shows a hit and plays its sound, depending on what the drill counts.
class TargetHitEventAnimationSystem : public ecs::IExecuteSystem {
 public:
  explicit TargetHitEventAnimationSystem(match::Contexts& contexts,
                                         std::shared_ptr<const TargetScoreRule> rule = nullptr);
  void Execute() override;

 private:
  void ShowPoints(const match::TargetHitEventComponent& hit) const;
  void Encourage(const match::TargetHitEventComponent& hit) const;
  void ShowStrongShots(const match::TargetHitEventComponent& hit, int32_t score) const;

  match::GameContext& _game;
  const std::shared_ptr<const TargetScoreRule> _rule;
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
