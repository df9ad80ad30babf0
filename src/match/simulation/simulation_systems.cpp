/*
 * Passes the registry to the registration function of each listed area; an area that isn't listed
 * registers nothing here.
 */
#include "match/simulation/simulation_systems.h"

namespace match {

void RegisterSimulationSystems(SystemRegistry& registry) {
  REGISTER_SYSTEMS(registry, RegisterBallSystems, RegisterGiantSystems, RegisterPlayerSystems,
                   RegisterReceiveSystems, RegisterServerSystems, RegisterSignatureMoveSystems,
                   RegisterStrokeSystems, RegisterTimerSystems);
}

}  // namespace match
