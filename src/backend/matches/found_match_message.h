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

// What only clients want to know of a player.
struct FoundPlayer {
  bool isTryAgain = false;  // he repeats a match of his tournament
  json::Value title;        // null: he wears none
};

// What players' clients are told of a match that a server has created.
json::Value FoundMatchMessage(const protos::CreateMatchArg& match, const protos::CreateMatchResponse& created,
                              const MatchServerAddress& server,
                              const std::array<FoundPlayer, 2>& players = {});
json::Value FoundMatchMessage(const protos::CreateMiniGameMatchArg& match,
                              const protos::CreateMatchResponse& created, const MatchServerAddress& server);

}  // namespace backend
