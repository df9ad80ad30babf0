#pragma once

#include "backend/matches/match_results.h"

namespace protos {
class MatchEndedArg;
class MatchEndedResponse;
class MatchEndedTeamPlayer;
}  // namespace protos

namespace backend {

// Returns the account of a match's player, or null for bots, whatever id the report gives them.
Player* AccountOf(Services& services, const protos::MatchEndedTeamPlayer& player);

// Adds a match and what it has brought to its players' histories, which keep only the latest ones.
void RememberMatch(Services& services, const protos::MatchEndedArg& match, EndedMatchKind kind,
                   const protos::MatchEndedResponse& result);

}  // namespace backend
