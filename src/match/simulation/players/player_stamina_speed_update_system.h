/*
 * Declares the system that sets a lower stamina speed for relaxed players, leaving their running
 * speed alone. The minigame group is kept apart from the relaxed one because its flag is cleared
 * even for players who got no new stamina speed.
 */
#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;
struct GameplayConfig;

// Runs without hurry cost less.
class PlayerStaminaSpeedUpdateSystem : public ecs::IExecuteSystem {
 public:
  PlayerStaminaSpeedUpdateSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config);
  void Execute() override;

 private:
  Contexts& _contexts;
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<GameEntity> _relaxed;
  const ecs::Group<GameStateEntity> _rules;
  const ecs::Group<GameEntity> _minigamePlayers;
};

}  // namespace match
