#include "modes/practice/practice_systems.h"

#include "match/simulation/systems/add_system.h"
#include "modes/practice/ball_machine_sound_request_system.h"

namespace modes {

void RegisterPracticeSystems(match::SystemRegistry& registry) {
  match::AddSystem<BallMachineSoundRequestSystem>(registry);
}

}  // namespace modes
