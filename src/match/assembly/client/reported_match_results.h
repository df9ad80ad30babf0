#pragma once

#include "match/assembly/local/local_gameplay_match_router.h"

namespace json {
class Value;
}
namespace metagame {
struct MetagameConfigCollection;
}

namespace match {

// Sends a request to the metagame. `payload` is that of the answer, or null if the request failed.
using MetagameRequest = std::function<void(const std::string& route, const json::Value& parameters,
                                           std::function<void(const json::Value* payload)> answered)>;

// Reports the results of local matches to the back end, which decides what the results are worth. Local
// matches run on the device, so no match server can report them.
LocalMatchReport ReportedMatchResults(MetagameRequest request,
                                      std::shared_ptr<const metagame::MetagameConfigCollection> configs);

}  // namespace match
