/*
 * Passes the registration functions of the server's system groups to the registry in one
 * REGISTER_SYSTEMS call, so callers need only this function.
 */
#include "match/simulation/systems/system_registry.h"

namespace match {

void RegisterServerSystems(SystemRegistry& registry) {
  REGISTER_SYSTEMS(registry, RegisterBallVirtualSimulationSystem, RegisterPlayerVirtualSimulationSystem,
                   RegisterRemoveDelayStrokeToleranceSystem, RegisterServerInputSystems,
                   RegisterServerSimulationSystem, RegisterServerStrokeDelaySystems);
}

}  // namespace match
