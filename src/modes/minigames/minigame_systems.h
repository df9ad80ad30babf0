#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/simulation/systems/system_registry.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
class InputEntity;
}  // namespace match

// What the minigames against a ball machine share.
namespace modes {

// A ball that has passed the player counts as missed at once.
class MinigameEarlyMissSystem : public ecs::IExecuteSystem {
 public:
  explicit MinigameEarlyMissSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  void Miss(match::GameEntity& ball, match::GameEntity& receiver);

  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _balls, _receivers;
};

// Strokes tire the player as in a match, where he waits for the opponent's.
class MinigameStaminaConsumptionSystem : public ecs::IExecuteSystem {
 public:
  explicit MinigameStaminaConsumptionSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _strikers, _balls, _collisions, _players;
  const ecs::Group<match::GameStateEntity> _clocks;
  const ecs::Group<match::InputEntity> _requests;
};

// A missed ball stays out of the game until the machine throws it again.
class MinigameNoStrokeSystem : public ecs::IExecuteSystem {
 public:
  explicit MinigameNoStrokeSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _balls;
};

void RegisterMinigameSystems(match::SystemRegistry& registry);

}  // namespace modes
