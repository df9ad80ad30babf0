#include "presentation/hud/hud_systems.h"

namespace presentation {

void RegisterHudSystems(match::SystemRegistry&) {}

}  // namespace presentation
