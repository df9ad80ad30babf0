#pragma once

#include "analytics/rudara_analytics.h"
#include "match/ecs/group.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/systems/add_system.h"
#include "modes/practice/ground_targets.h"
#include "modes/tutorial/coach.h"

// What steps of a lesson share if the player has to reach a score in them.
namespace modes {

class BallMachineCommandsFactory;

// The drills' goals, as the coach says them and the progress shows them.
inline constexpr int32_t kDrillPoints = 1000, kDrillStrongShots = 4;

// The first ball comes after a moment, and the player may run again.
void StartBallMachine(match::Contexts& contexts, const BallMachineCommandsFactory& commands);

// Returns a new score of 0, and shows the goal in the HUD. The text of `multiKey` is used from a score of 2.
match::GameEntity& AddStepScore(match::Contexts& contexts, int32_t goal, std::string_view singleKey,
                                std::string_view multiKey);

// Removes what a finished step leaves behind, except for scores with `othersMark`, which belong to another
// step.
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

// Adds a system only to matches with targets.
template <class System>
void AddTargetSystem(match::SystemRegistry& registry) {
  match::AddSystem<System>(registry, [](match::MatchBuild& build) -> std::shared_ptr<System> {
    const auto targets = build.Services.Find<GroundTargets>();
    return targets ? std::make_shared<System>(build.Contexts, targets) : nullptr;
  });
}

// Adds a system that begins a step, only to matches with a coach and targets.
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
