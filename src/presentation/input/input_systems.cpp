#include "presentation/input/input_systems.h"

namespace presentation {

void RegisterInputSystems(match::SystemRegistry&) {}

}  // namespace presentation
