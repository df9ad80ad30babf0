#include "match/simulation/systems/system_registry.h"

namespace presentation {

// Of the players and what surrounds them.
void RegisterCharacterSystems(match::SystemRegistry& registry) {
  REGISTER_SYSTEMS(registry, RegisterPlayerStatusSystems, RegisterTeleportPlayerSystem);
}

}  // namespace presentation
