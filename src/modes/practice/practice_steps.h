#pragma once

#include "analytics/rudara_analytics.h"
#include "match/ecs/group.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/systems/add_system.h"
#include "modes/practice/ground_targets.h"
#include "modes/tutorial/coach.h"

// What the steps of a lesson share in which the player reaches a score.
namespace modes {

class BallMachineCommandsFactory;

// The drills' goals, as the coach says them and the progress shows them.
inline constexpr int32_t kDrillPoints = 1000, kDrillStrongShots = 4;

// The first ball comes after a moment, and the player may run again.
void StartBallMachine(match::Contexts& contexts, const BallMachineCommandsFactory& commands);

// The entity counts from 0. Its goal shows in the HUD, in words that `TutorialProgressView` fills in.
match::GameEntity& AddStepScore(match::Contexts& contexts, int32_t goal, std::string_view singleKey,
                                std::string_view multiKey);

// Takes away what a finished step leaves behind; scores with this mark are another step's.
class StepCleanupSystem : public ecs::IExecuteSystem {
 public:
  void Execute() override;

 protected:
  StepCleanupSystem(match::Contexts& contexts, std::shared_ptr<GroundTargets> targets,
                    ecs::Holding<match::GameStateEntity> step, ecs::Holding<match::GameEntity> othersMark);

 private:
  const std::shared_ptr<GroundTargets> _targets;
  const ecs::Group<match::GameStateEntity> _steps;
  const ecs::Group<match::GameEntity> _garbage;
};

// For systems that only matches with targets have.
template <class System>
void AddTargetSystem(match::SystemRegistry& registry) {
  match::AddSystem<System>(registry, [](match::MatchBuild& build) -> std::shared_ptr<System> {
    const auto targets = build.Services.Find<GroundTargets>();
    return targets ? std::make_shared<System>(build.Contexts, targets) : nullptr;
  });
}

// For those that begin a step: without a coach nobody does.
template <class System>
void AddExplainingSystem(match::SystemRegistry& registry) {
  match::AddSystem<System>(registry, [](match::MatchBuild& build) -> std::shared_ptr<System> {
    const auto coach = build.Services.Find<ICoach>();
    const auto targets = build.Services.Find<GroundTargets>();
    if (!coach || !targets) return nullptr;
    return std::make_shared<System>(build.Contexts, targets, coach,
                                    build.Services.Find<analytics::RudaraAnalytics>());
  });
}

}  // namespace modes
