/*
 * Answers questions about a server's matches with values that a test sets by hand. Creating and
 * cancelling change nothing, and HasMatch is false even while count is above zero, so tests write
 * count and isReached directly.
 */
#pragma once

#include "protos/create_match_response.pb.h"
#include "server/host/gameplay_match_remote_handler.h"

namespace server {

// Stands in for a router. Only its number of matches is used.
struct CountedMatches final : IGameplayMatchRemoteHandler {
  protos::CreateMatchResponse ReceivedCreateMatch(const match::MatchmakingData&) override { return {}; }
  protos::CreateMatchResponse ReceivedCreateMinigameMatch(const match::MinigameCreateMatchArg&) override {
    return {};
  }
  bool HasMatch(const std::string&) const override { return false; }
  int32_t GetMatchesCount() const override { return count; }
  bool HasHadPlayers() const override { return isReached; }
  void CancelMatchServer(const std::string&) override {}

  int32_t count = 0;
  bool isReached = false;
};

}  // namespace server
