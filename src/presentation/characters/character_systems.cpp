#include "presentation/characters/character_systems.h"

namespace presentation {

void RegisterCharacterSystems(match::SystemRegistry&) {}

}  // namespace presentation
