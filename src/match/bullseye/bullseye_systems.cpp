/*
 * Passes the registry to one macro with three registration functions: balls first, then rounds,
 * then the server.
 */
#include "match/bullseye/bullseye_systems.h"

#include "match/simulation/systems/system_registry.h"

namespace match {

namespace {}  // namespace

void RegisterBullseyeSystems(SystemRegistry& registry) {
  REGISTER_SYSTEMS(registry, RegisterBullseyeBallSystems, RegisterBullseyeRoundSystems,
                   RegisterBullseyeServerSystems);
}

}  // namespace match
