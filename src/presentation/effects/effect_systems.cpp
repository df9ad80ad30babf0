#include "presentation/effects/effect_systems.h"

namespace presentation {

void RegisterEffectSystems(match::SystemRegistry&) {}

}  // namespace presentation
