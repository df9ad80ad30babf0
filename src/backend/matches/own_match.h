#pragma once

#include "backend/routes.h"

namespace protos {
class MatchEndedArg;
}

namespace backend {

// A match that its only player reports by himself, as it was played on his device. A Refusal for anything else: others
// aren't his to report.
protos::MatchEndedArg ReadOwnMatch(const json::Value& sent, const std::string& reporter);

}  // namespace backend
