#pragma once

#include "engine/core/event.h"
#include "match/ecs/reactive_system.h"
#include "match/model/remote_state_entity.h"

namespace match {

class Contexts;
class GameStateEntity;
class IMatchRelay;

// Answers each request for the game state, and everyone who joins a match under way, with a fresh record.
class ResyncGameStateSystem : public ecs::ReactiveSystem<RemoteStateEntity> {
 public:
  ResyncGameStateSystem(Contexts& contexts, const std::shared_ptr<IMatchRelay>& relay);

 private:
  bool Filter(RemoteStateEntity& request) override;
  void ExecuteOn(const std::vector<RemoteStateEntity*>& requests) override;
  void CreateGameStateRemoteState(int32_t recipientId);

  Contexts& _contexts;
  const ecs::Group<GameStateEntity> _gameStates;
  const core::Connection _onResync;
};

}  // namespace match
