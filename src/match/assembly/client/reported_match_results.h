#pragma once

#include "match/assembly/local/local_gameplay_match_router.h"

namespace json {
class Value;
}
namespace metagame {
struct MetagameConfigCollection;
}

namespace match {

// Asks the metagame; the answer is its payload, or none when the request failed.
using MetagameRequest = std::function<void(const std::string& route, const json::Value& parameters,
                                           std::function<void(const json::Value* payload)> answered)>;

// The results of local matches from the back end, which decides what they are worth. It has no servers that
// could report them.
LocalMatchReport ReportedMatchResults(MetagameRequest request,
                                      std::shared_ptr<const metagame::MetagameConfigCollection> configs);

}  // namespace match
