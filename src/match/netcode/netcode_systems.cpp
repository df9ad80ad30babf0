#include "match/netcode/netcode_systems.h"

#include "match/netcode/client/netcode_client_systems.h"
#include "match/netcode/history_keeper.h"
#include "match/netcode/replay/replay_systems.h"
#include "match/netcode/server/netcode_server_systems.h"
#include "match/netcode/state_cleanup_system.h"
#include "match/simulation/systems/add_system.h"

namespace match {

void RegisterNetcodeSystems(SystemRegistry& registry) {
  AddSystem<StateCleanupSystem>(registry);
  AddSystem<PlayerHistoryKeeperSystem>(registry);
  RegisterNetcodeClientSystems(registry);
  RegisterNetcodeServerSystems(registry);
  RegisterReplaySystems(registry);
}

}  // namespace match
