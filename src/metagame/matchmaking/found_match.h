#pragma once

#include "engine/core/services.h"
#include "match/assembly/local/local_gameplay_match_router.h"
#include "match/assembly/matchmaking/local_gameplay_match_factory.h"
#include "match/netcode/client/gameplay_client.h"
#include "match/simulation/config/gameplay_remote_config.h"

namespace metagame {

// A match that waits for the player on its server, or one for his own device (LocalMatchOnly).
struct FoundMatch {
  match::MatchmakingData Data;
  std::shared_ptr<match::GameplayClient> Client;  // not connected yet
  match::GameplayRemoteConfig RemoteConfig;

  // Of one for his device, once he has chosen his string: what else it does to the players. Null: nothing.
  std::function<void(match::MatchData& match)> Prepare;
  core::Services Services;         // that its systems want besides
  match::LocalMatchReport Report;  // null: the back end says what it brings

  // From the back end's message. One that is incomplete is an error. `operators` may want errors of the connection in
  // the log.
  static FoundMatch Read(const json::Value& message, const std::string& tourId,
                         const match::LocalGameplayMatchFactory& factory,
                         std::shared_ptr<const configuration::IClientConfigProvider> operators = nullptr);
};

// What a match's client logs, as operators want it at the moment. Null: nothing.
std::function<configuration::GameplayLoggingConfig()> LoggingOf(
    std::shared_ptr<const configuration::IClientConfigProvider> operators);

}  // namespace metagame
