#pragma once

#include "engine/core/json.h"

namespace protos {
class CreateMatchArg;
class CreateMatchResponse;
class CreateMiniGameMatchArg;
}  // namespace protos

namespace backend {

struct MatchServerAddress {
  std::string host;
  uint16_t port = 0;
  std::string region;
};

// What clients are told about a player in addition to what the match server knows.
struct FoundPlayer {
  bool isTryAgain = false;  // the player repeats a match of a tournament
  int64_t vipTier = 0;      // whose badge the opponent sees; 0: none
  json::Value title;        // null: none is worn
};

// What players' clients are told of a match that a server has created.
json::Value FoundMatchMessage(const protos::CreateMatchArg& match, const protos::CreateMatchResponse& created,
                              const MatchServerAddress& server,
                              const std::array<FoundPlayer, 2>& players = {});
json::Value FoundMatchMessage(const protos::CreateMiniGameMatchArg& match,
                              const protos::CreateMatchResponse& created, const MatchServerAddress& server);

}  // namespace backend
