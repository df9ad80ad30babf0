#pragma once

#include "engine/core/services.h"
#include "match/assembly/local/local_gameplay_match_router.h"
#include "match/assembly/matchmaking/local_gameplay_match_factory.h"
#include "match/netcode/client/gameplay_client.h"
#include "match/simulation/config/gameplay_remote_config.h"

namespace metagame {

// A match that waits for the player on a server, or one that runs on the player's device (LocalMatchOnly).
struct FoundMatch {
  match::MatchmakingData Data;
  std::shared_ptr<match::GameplayClient> Client;  // not connected yet
  match::GameplayRemoteConfig RemoteConfig;

  // Only for matches on the device, may be null: makes further changes to the players once the string is
  // chosen.
  std::function<void(match::MatchData& match)> Prepare;
  core::Services Services;         // further services for the match's systems
  match::LocalMatchReport Report;  // null if the back end decides what the match gives

  // Reads the back end's message. Throws if it is incomplete. `operators` may enable logging of connection
  // errors.
  static FoundMatch Read(const json::Value& message, const std::string& tourId,
                         const match::LocalGameplayMatchFactory& factory,
                         std::shared_ptr<const configuration::IClientConfigProvider> operators = nullptr);
};

// Returns a function that tells what a match's client should log at the moment. If `operators` is null, these
// are the defaults.
std::function<configuration::GameplayLoggingConfig()> LoggingOf(
    std::shared_ptr<const configuration::IClientConfigProvider> operators);

}  // namespace metagame
