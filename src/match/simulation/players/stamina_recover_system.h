#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;
struct GameplayConfig;

// Gives back a part of the rally's effort before the next serve. Runs on the server only.
class StaminaRecoverSystem : public ecs::IExecuteSystem {
 public:
  StaminaRecoverSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config);
  void Execute() override;

 private:
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<GameEntity> _players;
  const ecs::Group<GameStateEntity> _serves;
};

}  // namespace match
