#include "presentation/aim/aim_systems.h"

namespace presentation {

void RegisterAimSystems(match::SystemRegistry&) {}

}  // namespace presentation
