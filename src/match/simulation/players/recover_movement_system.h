#pragma once

#include "engine/core/vector.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class InputEntity;
struct GameplayConfig;

// Lets players run out after a stroke, as far as its animation carries them.
class RecoverMovementSystem : public ecs::IExecuteSystem {
 public:
  RecoverMovementSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config);
  void Execute() override;

 private:
  // Keeps a target within the player's walk area.
  core::Vector3 Sanitize(const GameEntity& player, core::Vector3 target) const;

  Contexts& _contexts;
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<InputEntity> _strokeInputs;
};

}  // namespace match
