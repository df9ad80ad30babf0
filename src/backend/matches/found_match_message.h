#pragma once

#include "engine/core/json.h"

namespace protos {
class CreateMatchArg;
class CreateMatchResponse;
}  // namespace protos

namespace backend {

struct MatchServerAddress {
  std::string host;
  uint16_t port = 0;
  std::string region;
};

// What players' clients are told of a match that a server has created. `areTryAgain` says of both teams whether they
// repeat a match of their tournament.
json::Value FoundMatchMessage(const protos::CreateMatchArg& match, const protos::CreateMatchResponse& created,
                              const MatchServerAddress& server, std::array<bool, 2> areTryAgain = {});

}  // namespace backend
