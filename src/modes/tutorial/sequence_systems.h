#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/simulation/systems/system_registry.h"

namespace match {
class Contexts;
class GameStateContext;
class GameStateEntity;
}  // namespace match

// Leads from one step of a lesson to the next. Each step is an entity that holds its own number and that of
// the next step. When its turn comes, it has Start for one pass of the systems, then Current until Finished
// is set.
namespace modes {

class CompleteCleanupSystem : public ecs::IExecuteSystem {
 public:
  explicit CompleteCleanupSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameStateEntity> _complete;
};

class StartCleanupSystem : public ecs::IExecuteSystem {
 public:
  explicit StartCleanupSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameStateEntity> _starting;
};

class NextOnboardingSystem : public ecs::IExecuteSystem {
 public:
  explicit NextOnboardingSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  match::GameStateContext& _gameState;
  const ecs::Group<match::GameStateEntity> _finished;
};

class FinishedCleanupSystem : public ecs::IExecuteSystem {
 public:
  explicit FinishedCleanupSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameStateEntity> _finished;
};

void RegisterSequenceSystems(match::SystemRegistry& registry);

}  // namespace modes
