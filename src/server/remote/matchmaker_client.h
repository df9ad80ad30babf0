#pragma once

#include "engine/core/task.h"

namespace server {

// Registers a development server with a matchmaker directly, without a room scheduler.
class MatchmakerClient {
 public:
  explicit MatchmakerClient(std::string matchmakerUrl) : _matchmakerUrl(std::move(matchmakerUrl)) {}

  // Returns the answer's HTTP status, of which only 200 is a success, or 0 if there was no answer.
  core::Task<int32_t> RegisterIntoMatchmaker(std::string region, int32_t maxMatches, std::string host,
                                             int32_t port) const;

 private:
  const std::string _matchmakerUrl;
};

}  // namespace server
