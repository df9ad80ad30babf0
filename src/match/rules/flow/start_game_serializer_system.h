#pragma once

#include "engine/core/ref.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;
class IGameplayMatchServer;

// Tells everyone that the match has started, and remembers when.
class StartGameSerializerSystem : public ecs::IExecuteSystem {
 public:
  StartGameSerializerSystem(Contexts& contexts, core::Ref<IGameplayMatchServer> server);
  void Execute() override;

 private:
  const core::Ref<IGameplayMatchServer> _server;
  const ecs::Group<GameStateEntity> _startGame;
  const ecs::Group<GameEntity> _startTimes;
};

}  // namespace match
