#pragma once

#include "engine/core/enumeration.h"
#include "match/simulation/systems/system_registry.h"

namespace match {

// A replay repeats the approved inputs, or the inputs as received. In a sandbox, they come from a script.
ENUM(ServerMatchKind, int32_t, Tour, ReplayOfApprovedInputs, ReplayOfInputMessages, Bullseye, Sandbox)

// What a server runs each fixed step of a match, in order. Only bullseye runs anything per frame.
const std::vector<SystemId>& ServerFixedSystemsOf(ServerMatchKind kind);

void RegisterServerFeatures(SystemRegistry& registry);

// Registers the systems with which fixed steps begin and end, on clients and on bullseye's server. Regular
// matches list their first systems themselves, because clients apply the server's states between them.
void RegisterStepFeatures(SystemRegistry& registry);

}  // namespace match
