/*
 * Declares the single entry point through which the server's systems get registered.
 */
#pragma once

#include "match/simulation/systems/system_registry.h"

namespace match {

void RegisterServerSystems(SystemRegistry& registry);

}  // namespace match
