#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class InputEntity;
struct GameplayConfig;

// What a stroke costs. Serves are free.
class StaminaConsumptionOnStrokeSystem : public ecs::IExecuteSystem {
 public:
  StaminaConsumptionOnStrokeSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config);
  void Execute() override;

 private:
  void ConsumeStamina(GameEntity& player) const;

  Contexts& _contexts;
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<InputEntity> _strokeInputs;
};

}  // namespace match
