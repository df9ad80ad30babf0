#pragma once

#include "match/assembly/matchmaking/local_gameplay_match_factory.h"
#include "match/netcode/client/gameplay_client.h"
#include "match/simulation/config/gameplay_remote_config.h"

namespace metagame {

// A match that waits for the player on its server.
struct FoundMatch {
  match::MatchmakingData Data;
  std::shared_ptr<match::GameplayClient> Client;  // not connected yet
  match::GameplayRemoteConfig RemoteConfig;

  // From the back end's message. One that is incomplete is an error.
  static FoundMatch Read(const json::Value& message, const std::string& tourId,
                         const match::LocalGameplayMatchFactory& factory);
};

}  // namespace metagame
