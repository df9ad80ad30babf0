/*
 * Declares the single entry point for registering the receive system.
 */
#pragma once

#include "match/simulation/systems/system_registry.h"

namespace match {

void RegisterReceiveSystems(SystemRegistry& registry);

}  // namespace match
