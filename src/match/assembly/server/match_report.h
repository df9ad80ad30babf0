#pragma once

#include "match/assembly/server/gameplay_match_server.h"

namespace json {
class Value;
}
namespace metagame {
struct MetagameConfigCollection;
}

namespace match {

// What the back end learns of a finished match, whoever reports it: the members of protos::MatchEndedArg. Where it
// was played and what only a server may claim is added by the reporter.
json::Value ReportOf(const MatchData& match, const MatchResult& result,
                     const metagame::MetagameConfigCollection& configs);

}  // namespace match
