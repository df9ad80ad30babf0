#pragma once

#include "backend/routes.h"

namespace protos {
class MatchEndedArg;
}

namespace backend {

// Reads the report of a match that was played on the player's own device. Throws a Refusal if anybody else
// played in it, as players may only report their own matches.
protos::MatchEndedArg ReadOwnMatch(const json::Value& sent, const std::string& reporter);

}  // namespace backend
