#pragma once

#include "engine/core/enumeration.h"
#include "match/simulation/systems/system_registry.h"

namespace match {

// A replay feeds the match what its players' inputs became, or the inputs as they were received. In a sandbox
// they come from a script.
ENUM(ServerMatchKind, int32_t, Tour, ReplayOfApprovedInputs, ReplayOfInputMessages, Bullseye, Sandbox)

// What a server runs each fixed step of a match, in order. Only bullseye runs anything per frame.
const std::vector<SystemId>& ServerFixedSystemsOf(ServerMatchKind kind);

void RegisterServerFeatures(SystemRegistry& registry);

// How fixed steps begin and end in clients' matches and on bullseye's server. In a regular match the server's
// news come into the beginning.
void RegisterStepFeatures(SystemRegistry& registry);

}  // namespace match
