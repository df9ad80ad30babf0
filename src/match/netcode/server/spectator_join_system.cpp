#include "match/netcode/server/spectator_join_system.h"

#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/netcode/match_relay.h"

namespace match {

SpectatorJoinSystem::SpectatorJoinSystem(Contexts& contexts, const std::shared_ptr<IMatchRelay>& relay)
    : _contexts(contexts),
      _onJoin(relay->OnSpectatorJoin.Add([this](int16_t id) { SpectatorJoined(id); })),
      _onLeft(relay->OnSpectatorLeft.Add([this](int16_t id) { SpectatorLeft(id); })) {}

void SpectatorJoinSystem::SpectatorJoined(int16_t id) { _contexts.game.CreateEntity().AddSpectator(id); }

void SpectatorJoinSystem::SpectatorLeft(int16_t id) {
  for (GameEntity& spectator : _contexts.game.GetEntitiesWithSpectator(id)) spectator.Destroy();
}

}  // namespace match
