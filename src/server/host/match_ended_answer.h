#pragma once

#include "match/assembly/server/gameplay_match_server.h"

namespace protos {
class MatchEndedResponse;
}

namespace server {

// What the players are told of their match, from the back end's answer to its result. An answer without one
// of them is a core::OutOfRange.
match::MatchEndedMessage ReadMatchEndedAnswer(const match::MatchData& match, const match::MatchResult& result,
                                              const protos::MatchEndedResponse& answer);

}  // namespace server
