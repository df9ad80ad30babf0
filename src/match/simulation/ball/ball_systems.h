/*
 * Declares the single entry point that registers the ball systems.
 */
#pragma once

#include "match/simulation/systems/system_registry.h"

namespace match {

void RegisterBallSystems(SystemRegistry& registry);

}  // namespace match
