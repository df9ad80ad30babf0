#include "presentation/characters/character_systems.h"

#include "match/simulation/systems/add_system.h"
#include "presentation/characters/player_status_systems.h"

namespace presentation {

void RegisterCharacterSystems(match::SystemRegistry& registry) {
  match::AddSystem<StaminaVisualSystem>(registry, "StaminaVisualSystem");
  match::AddSystem<LowStaminaVisualSystem>(registry, "LowStaminaVisualSystem");
  match::AddSystem<SpeedVisualSystem>(registry, "SpeedVisualSystem");
  match::AddSystem<StringBuffsVisualSystem>(registry, "StringBuffsVisualSystem");
}

}  // namespace presentation
