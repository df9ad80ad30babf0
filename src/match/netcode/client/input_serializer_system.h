#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class GameplayClient;

// Sends what the local player did in this step.
class InputSerializerSystem : public ecs::IExecuteSystem {
 public:
  InputSerializerSystem(std::shared_ptr<GameplayClient> client, Contexts& contexts);
  void Execute() override;

 private:
  const std::shared_ptr<GameplayClient> _client;
  Contexts& _contexts;
  const ecs::Group<GameEntity> _localPlayers;
};

}  // namespace match
