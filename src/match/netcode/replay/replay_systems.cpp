#include "match/simulation/systems/system_registry.h"

namespace match {

// Registers the systems that record a match, and those that play one back, which need a Replay as a service.
void RegisterReplaySystems(SystemRegistry& registry) {
  REGISTER_SYSTEMS(registry, RegisterReplayCapture, RegisterReplayPlayback);
}

}  // namespace match
