#pragma once

#include "match/ecs/group.h"
#include "match/ecs/reactive_system.h"

namespace match {

class Contexts;
class GameStateEntity;
class RemoteStateEntity;
struct GameStateRemoteStateComponent;

// Copies the server's state to one of the client's two game state entities. Components that the entity
// already has are overwritten in place, so that only new and removed ones trigger reactive systems.
void OverwriteGameState(GameStateEntity& state, const GameStateRemoteStateComponent& remote);

// The client has two game state entities: its own prediction, which has the component GameState, and the one
// that it shows, which has LocalGameState. The systems below copy to the latter.

// Copies the server's state.
class ClientGameStateSystem : public ecs::IExecuteSystem {
 public:
  explicit ClientGameStateSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<RemoteStateEntity> _remoteStates;
  const ecs::Group<GameStateEntity> _localStates;
};

// Copies RetryServe from the prediction, for matches without a server. Other clients get it from the server.
class ClientRetryServeSystem : public ecs::ReactiveSystem<GameStateEntity> {
 public:
  explicit ClientRetryServeSystem(Contexts& contexts);

 protected:
  bool Filter(GameStateEntity& entity) override;
  void ExecuteOn(const std::vector<GameStateEntity*>& predicted) override;

 private:
  const ecs::Group<GameStateEntity> _localStates;
};

// Copies a flag when it changes in the prediction.
class ClientFlagMirrorSystem : public ecs::ReactiveSystem<GameStateEntity> {
 public:
  ClientFlagMirrorSystem(Contexts& contexts, ecs::Holding<GameStateEntity> flag);

 protected:
  bool Filter(GameStateEntity& entity) override;
  void ExecuteOn(const std::vector<GameStateEntity*>& predicted) override;

 private:
  const uint16_t _flag;
  const ecs::Group<GameStateEntity> _localStates;
};

}  // namespace match
