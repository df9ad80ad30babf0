/*
 * Declares the one function that adds the stroke systems to a registry.
 */
#pragma once

#include "match/simulation/systems/system_registry.h"

namespace match {

void RegisterStrokeSystems(SystemRegistry& registry);

}  // namespace match
