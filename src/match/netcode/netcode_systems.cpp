/*
 * Gathers the registration functions of this layer, from client and server to replays, into one
 * call on the given registry.
 */
#include "match/netcode/netcode_systems.h"

#include "match/simulation/systems/system_registry.h"

namespace match {

void RegisterNetcodeSystems(SystemRegistry& registry) {
  REGISTER_SYSTEMS(registry, RegisterHistoryKeeper, RegisterNetcodeClientSystems,
                   RegisterNetcodeServerSystems, RegisterReplaySystems, RegisterStateCleanupSystem);
}

}  // namespace match
