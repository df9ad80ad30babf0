#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
struct GameplayConfig;

// What running costs.
class StaminaConsumptionSystem : public ecs::IExecuteSystem {
 public:
  StaminaConsumptionSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config);
  void Execute() override;

 private:
  Contexts& _contexts;
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<GameEntity> _runners;
  const ecs::Group<GameEntity> _balls;
};

}  // namespace match
