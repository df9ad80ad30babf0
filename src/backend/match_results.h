#pragma once

#include "backend/services.h"

namespace protos {
class MatchEndedArg;
class MatchEndedResponse;
}  // namespace protos

namespace backend {

// Gives the players of a finished match what it earned them, once for each match, and tells how they stand.
// Bots have no account and earn nothing. Matches among friends cost and give nothing.
protos::MatchEndedResponse RecordMatch(Services& services, const protos::MatchEndedArg& match,
                                       bool isAmongFriends = false);

}  // namespace backend
