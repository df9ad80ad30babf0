#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameplayClient;
class GameStateEntity;
class RemoteStateEntity;
struct GameStateRemoteStateComponent;

// The game state is the server's alone: whatever the client predicted, the oldest waiting record replaces it.
class GameStateClientSystem : public ecs::IExecuteSystem {
 public:
  GameStateClientSystem(std::shared_ptr<GameplayClient> client, Contexts& contexts);
  ~GameStateClientSystem() override;
  void Execute() override;

 private:
  void CreateGameState(const GameStateRemoteStateComponent& record);
  static void TakeOver(GameStateEntity& entity, const GameStateRemoteStateComponent& record);

  const std::shared_ptr<GameplayClient> _client;
  Contexts& _contexts;
  const ecs::Group<RemoteStateEntity> _records;
  const ecs::Group<GameStateEntity> _gameStates;
};

}  // namespace match
