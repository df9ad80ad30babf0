#include "presentation/ball/ball_systems.h"

namespace presentation {

void RegisterBallSystems(match::SystemRegistry&) {}

}  // namespace presentation
