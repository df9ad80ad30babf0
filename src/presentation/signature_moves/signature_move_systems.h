/*
 * Declares the call that registers the signature moves' visual systems and HUD.
 */
#pragma once

#include "match/simulation/systems/system_registry.h"

namespace presentation {

void RegisterSignatureMoveSystems(match::SystemRegistry& registry);

}  // namespace presentation
