#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/simulation/systems/system_registry.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
class PopABarrelGameplayInterval;
}  // namespace match

// Pop-a-barrel: a ball machine throws balls, and now and then a bomb. Balls break barrels for what is in them,
// bombs belong into the bomb boxes.
namespace modes {

void RegisterPopABarrelSystems(match::SystemRegistry& registry);

// When the match begins and when its time is over.
class PopABarrelGameStateSystem : public ecs::IExecuteSystem {
 public:
  explicit PopABarrelGameStateSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  void NoteConsumedBoosters(match::GameStateEntity& match) const;
  void Begin();

  match::Contexts& _contexts;
  const ecs::Group<match::GameStateEntity> _matches;
  const ecs::Group<match::GameEntity> _boosters, _balls, _machines;
};

// Each interval has its own way to shoot.
class PopABarrelGameplayIntervalSystem : public ecs::IExecuteSystem {
 public:
  explicit PopABarrelGameplayIntervalSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  void Switch(match::GameStateEntity& match, std::shared_ptr<match::PopABarrelGameplayInterval> interval);

  match::Contexts& _contexts;
  const ecs::Group<match::GameStateEntity> _matches;
  const ecs::Group<match::GameEntity> _machines, _launchIntervals;
};

// Tells once that the match has ended.
class PopABarrelGameFinishedSystem : public ecs::IExecuteSystem {
 public:
  explicit PopABarrelGameFinishedSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const match::Contexts& _contexts;
  const ecs::Group<match::GameStateEntity> _matches;
  const ecs::Group<match::GameEntity> _balls, _collisions;
  int32_t _stepsToShow = 0;  // the last hit
};

}  // namespace modes
