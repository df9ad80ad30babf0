#pragma once

#include "match/simulation/systems/system_registry.h"

namespace match {

// How a match goes from serve to serve and to its end. The server decides, on its one entity with GameState;
// clients mirror it on one with LocalGameState.
//
// StartRally or RetryServe sets a serve up and lives for one step. A serve or flight that ends gives Let,
// Fault or Point, then comes the review, then the score, then the intermission, then the next serve or
// EndGame.
void RegisterFlowSystems(SystemRegistry& registry);

}  // namespace match
