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
class TimeoutEntity;
struct PracticePointsSetupComponent;
}  // namespace match

// A step of a lesson in which the player collects points with balls that land in targets. The step's entity
// says how many points are the goal, what the machine throws and which targets there are. The targets can
// change whenever the player reaches certain shares of the goal.
namespace modes {

class GroundTargets;
class ICoach;
class OnboardHandler;

// Explains the step. The first ball comes once the player has understood.
class PracticePointsBeginSystem : public ecs::IExecuteSystem {
 public:
  PracticePointsBeginSystem(match::Contexts& contexts, std::shared_ptr<GroundTargets> targets,
                            std::shared_ptr<ICoach> coach,
                            std::shared_ptr<analytics::RudaraAnalytics> analytics);
  void Execute() override;

 private:
  void Explain(const match::PracticePointsSetupComponent& setup);

  match::Contexts& _contexts;
  const std::shared_ptr<GroundTargets> _targets;
  const std::shared_ptr<ICoach> _coach;
  const std::shared_ptr<analytics::RudaraAnalytics> _analytics;  // may be null
  const ecs::Group<match::GameStateEntity> _steps;
  const ecs::Group<match::GameEntity> _players;
};

class PracticePointsSetupSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticePointsSetupSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameStateEntity> _steps;
  const ecs::Group<match::GameEntity> _players;
};

// Once the goal is reached, the player's character walks back, and nobody can move it.
class PracticePointsEndSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticePointsEndSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _scores, _players;
  const ecs::Group<match::GameStateEntity> _steps;
};

class PracticePointsEndHandlerSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticePointsEndHandlerSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameStateEntity> _steps, _handlers;
};

class PracticePointsCleanupSystem : public StepCleanupSystem {
 public:
  PracticePointsCleanupSystem(match::Contexts& contexts, std::shared_ptr<GroundTargets> targets);
};

// Adds the points for target hits to the score. Practice against the clock uses this system, too.
class PracticePointsScoreSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticePointsScoreSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _hits, _scores, _visuals;
};

class PracticePointsTargetSequenceSystem : public ecs::IExecuteSystem {
 public:
  PracticePointsTargetSequenceSystem(match::Contexts& contexts, std::shared_ptr<GroundTargets> targets);
  void Execute() override;

  // Returns the last step whose share `ratio` has reached, or the number of steps once `ratio` is 1.
  static int32_t GetNextStepIndex(std::span<const float> steps, float ratio, int32_t current);

 private:
  match::Contexts& _contexts;
  const std::shared_ptr<GroundTargets> _targets;
  const ecs::Group<match::GameStateEntity> _steps, _sequences;
  const ecs::Group<match::GameEntity> _scores;
};

void RegisterPracticePointsSystems(match::SystemRegistry& registry);

}  // namespace modes
