/*
 * Adds the receive system to a registry through one call.
 */
#include "match/simulation/systems/system_registry.h"

namespace match {

void RegisterReceiveSystems(SystemRegistry& registry) {
  REGISTER_SYSTEMS(registry, RegisterReceivePositionSystem);
}

}  // namespace match
