#include "match/simulation/systems/system_registry.h"

namespace match {

// Those that record a match, and those that run a recorded one again: its Replay is a service of the match.
void RegisterReplaySystems(SystemRegistry& registry) {
  REGISTER_SYSTEMS(registry, RegisterReplayCapture, RegisterReplayPlayback);
}

}  // namespace match
