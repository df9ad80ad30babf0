#pragma once

#include "backend/matches/match_results.h"

namespace protos {
class MatchEndedArg;
class MatchEndedResponse;
}  // namespace protos

namespace backend {

// Writes a match and what it has brought into the logs of those who have played it, which keep the latest.
void RememberMatch(Services& services, const protos::MatchEndedArg& match, EndedMatchKind kind,
                   const protos::MatchEndedResponse& result);

}  // namespace backend
