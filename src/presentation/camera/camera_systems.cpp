#include "presentation/camera/camera_systems.h"

namespace presentation {

void RegisterCameraSystems(match::SystemRegistry&) {}

}  // namespace presentation
