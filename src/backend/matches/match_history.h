#pragma once

#include "backend/matches/match_results.h"

namespace protos {
class MatchEndedArg;
class MatchEndedResponse;
}  // namespace protos

namespace backend {

// Adds a match and what it has brought to its players' histories, which keep only the latest ones.
void RememberMatch(Services& services, const protos::MatchEndedArg& match, EndedMatchKind kind,
                   const protos::MatchEndedResponse& result);

}  // namespace backend
