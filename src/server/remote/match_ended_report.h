#pragma once

#include "match/assembly/server/gameplay_match_server.h"

namespace metagame {
struct MetagameConfigCollection;
}
namespace protos {
class MatchEndedArg;
}

namespace server {

// What the back end learns of a finished match.
protos::MatchEndedArg MakeMatchEndedReport(const match::MatchData& match, const match::MatchResult& result,
                                           const std::string& replayUrl,
                                           const metagame::MetagameConfigCollection& configs);

}  // namespace server
