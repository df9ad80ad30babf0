#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
struct GameplayConfig;

// Starts the planned walk when the stroke's animation is over.
class PlayerAutomaticWalkSystem : public ecs::IExecuteSystem {
 public:
  PlayerAutomaticWalkSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config);
  void Execute() override;

 private:
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<GameEntity> _strikers;
};

}  // namespace match
