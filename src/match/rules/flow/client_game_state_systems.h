#pragma once

#include "match/ecs/group.h"
#include "match/ecs/reactive_system.h"

namespace match {

class Contexts;
class GameStateEntity;
class RemoteStateEntity;
struct GameStateRemoteStateComponent;

// What both entities of a client take over from the server. What stays keeps its component and is written in place:
// only what comes and goes is an event.
void OverwriteGameState(GameStateEntity& state, const GameStateRemoteStateComponent& remote);

// The client shows the entity with LocalGameState. It follows the server's states and, between them, the
// client's own prediction on the entity with GameState.

// Takes over the server's view.
class ClientGameStateSystem : public ecs::IExecuteSystem {
 public:
  explicit ClientGameStateSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<RemoteStateEntity> _remoteStates;
  const ecs::Group<GameStateEntity> _localStates;
};

// Takes over a serve that is tried again. Clients hear of it from the server: this is for matches without one.
class ClientRetryServeSystem : public ecs::ReactiveSystem<GameStateEntity> {
 public:
  explicit ClientRetryServeSystem(Contexts& contexts);

 protected:
  bool Filter(GameStateEntity& entity) override;
  void ExecuteOn(const std::vector<GameStateEntity*>& predicted) override;

 private:
  const ecs::Group<GameStateEntity> _localStates;
};

// Takes over a flag that changed in the prediction.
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
