#include "presentation/characters/character_systems.h"

#include "match/simulation/systems/add_system.h"
#include "presentation/characters/player_status_systems.h"
#include "presentation/characters/teleport_player_system.h"

namespace presentation {

void RegisterCharacterSystems(match::SystemRegistry& registry) {
  match::AddSystem<StaminaVisualSystem>(registry);
  match::AddSystem<LowStaminaVisualSystem>(registry);
  match::AddSystem<SpeedVisualSystem>(registry);
  match::AddSystem<StringBuffsVisualSystem>(registry);
  match::AddSystem<TeleportPlayerSystem>(registry);
}

}  // namespace presentation
