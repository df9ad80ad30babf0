#include "engine/core/event.h"
#include "match/ecs/system.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/netcode/match_relay.h"
#include "match/netcode/server/add_relay_system.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Keeps an entity for each spectator, so that states are sent to them too. Spectators come and go between the
// steps, so there is nothing to execute.
class SpectatorJoinSystem : public ecs::ISystem {
 public:
  SpectatorJoinSystem(Contexts& contexts, const std::shared_ptr<IMatchRelay>& relay)
      : _contexts(contexts),
        _onJoin(relay->OnSpectatorJoin.Add([this](int16_t id) { SpectatorJoined(id); })),
        _onLeft(relay->OnSpectatorLeft.Add([this](int16_t id) { SpectatorLeft(id); })) {}

 private:
  void SpectatorJoined(int16_t id) { _contexts.game.CreateEntity().AddSpectator(id); }
  void SpectatorLeft(int16_t id) {
    for (GameEntity& spectator : _contexts.game.GetEntitiesWithSpectator(id)) spectator.Destroy();
  }

  Contexts& _contexts;
  const core::Connection _onJoin, _onLeft;
};

}  // namespace

void RegisterSpectatorJoinSystem(SystemRegistry& registry) { AddRelaySystem<SpectatorJoinSystem>(registry); }

}  // namespace match
