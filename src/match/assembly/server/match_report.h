#pragma once

#include "match/assembly/server/gameplay_match_server.h"

namespace json {
class Value;
}
namespace metagame {
struct MetagameConfigCollection;
}

namespace match {

// Returns the part of a finished match's report to the back end that needs no match server: members of
// protos::MatchEndedArg. Match servers add the rest.
json::Value ReportOf(const MatchData& match, const MatchResult& result,
                     const metagame::MetagameConfigCollection& configs);

}  // namespace match
