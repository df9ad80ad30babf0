#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/simulation/systems/system_registry.h"
#include "modes/practice/practice_steps.h"

namespace analytics {
class RudaraAnalytics;
}
namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
}  // namespace match

// A step of a lesson in which only strong strokes score. Its entity says how many, what the machine throws and which
// targets there are.
namespace modes {

class GroundTargets;
class ICoach;

// Explains it; targets and the first ball come once the player has understood.
class PracticeStrokesBeginSystem : public ecs::IExecuteSystem {
 public:
  PracticeStrokesBeginSystem(match::Contexts& contexts, std::shared_ptr<GroundTargets> targets,
                             std::shared_ptr<ICoach> coach,
                             std::shared_ptr<analytics::RudaraAnalytics> analytics);
  void Execute() override;

 private:
  void ResetSwipeGuides();
  void Explain(const match::GameStateEntity& step);

  match::Contexts& _contexts;
  const std::shared_ptr<GroundTargets> _targets;
  const std::shared_ptr<ICoach> _coach;
  const std::shared_ptr<analytics::RudaraAnalytics> _analytics;  // may be null
  const ecs::Group<match::GameStateEntity> _steps;
  const ecs::Group<match::GameEntity> _guides;
};

class PracticeStrokesSetupSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticeStrokesSetupSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameStateEntity> _steps;
};

class PracticeStrokesEndSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticeStrokesEndSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _scores;
  const ecs::Group<match::GameStateEntity> _steps, _handlers;
};

class PracticeStrokesCleanupSystem : public StepCleanupSystem {
 public:
  PracticeStrokesCleanupSystem(match::Contexts& contexts, std::shared_ptr<GroundTargets> targets);
};

class PracticeStrokesScoreSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticeStrokesScoreSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _hits, _scores, _strokes;
};

void RegisterPracticeStrongShotSystems(match::SystemRegistry& registry);

}  // namespace modes
