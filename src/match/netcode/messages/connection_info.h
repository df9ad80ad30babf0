#pragma once

namespace match {

// Where a match is played, as matchmaking tells it.
struct ConnectionInfo {
  std::string Host;
  int32_t Port = 0;
  std::string Region;
  std::string MatchId;
};

}  // namespace match
