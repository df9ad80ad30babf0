#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class InputEntity;
struct GameplayConfig;

// Whoever strikes becomes the stroker, whoever is due to receive the receiver.
class PlayerRolesChangeSystem : public ecs::IExecuteSystem {
 public:
  PlayerRolesChangeSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config);
  void Execute() override;

 private:
  Contexts& _contexts;
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<InputEntity> _strokeInputs;
  const ecs::Group<InputEntity> _receiveInputs;
};

}  // namespace match
