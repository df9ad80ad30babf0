#include "presentation/animation/animation_systems.h"

namespace presentation {

void RegisterAnimationSystems(match::SystemRegistry&) {}

}  // namespace presentation
