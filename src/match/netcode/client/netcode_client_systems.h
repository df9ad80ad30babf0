#pragma once

#include "match/simulation/systems/system_registry.h"

namespace match {

// Those of the client's half. A match with a server brings its GameplayClient and IGameplayAnalytics among
// its services.
void RegisterNetcodeClientSystems(SystemRegistry& registry);

}  // namespace match
