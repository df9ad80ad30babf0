#include "match/simulation/systems/system_registry.h"

namespace presentation {

// Registers the systems of the players' characters and of their stamina, speed and buffs.
void RegisterCharacterSystems(match::SystemRegistry& registry) {
  REGISTER_SYSTEMS(registry, RegisterPlayerStatusSystems, RegisterTeleportPlayerSystem);
}

}  // namespace presentation
