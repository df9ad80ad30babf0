/*
 * Declares the single entry point through which the server's netcode systems are registered.
 */
#pragma once

#include "match/simulation/systems/system_registry.h"

namespace match {

void RegisterNetcodeServerSystems(SystemRegistry& registry);

}  // namespace match
