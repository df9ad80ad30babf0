#pragma once

#include "match/assembly/server/gameplay_match_server.h"

namespace protos {
class MatchEndedResponse;
}

namespace server {

// Creates the message that tells the players how their match ended and what they earned, from the back end's
// answer to the match's result. Throws a core::OutOfRange if the answer lacks one of the players.
match::MatchEndedMessage ReadMatchEndedAnswer(const match::MatchData& match, const match::MatchResult& result,
                                              const protos::MatchEndedResponse& answer);

}  // namespace server
