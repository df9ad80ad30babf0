/*
 * Declares the system that derives speed and agility handicaps from stamina; it shares ownership
 * of the config, while the contexts are needed only at construction.
 */
#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
struct GameplayConfig;

// How much the players' tiredness slows them.
class LowStaminaEffectSystem : public ecs::IExecuteSystem {
 public:
  LowStaminaEffectSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config);
  void Execute() override;

 private:
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<GameEntity> _players;
};

}  // namespace match
