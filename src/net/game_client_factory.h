#pragma once

#include "match/netcode/messages/connection_api.h"
#include "match/netcode/messages/game_client.h"
#include "match/netcode/messages/networking_config.h"

namespace net {

// Creates the connections over which clients play matches.
class GameClientFactory {
 public:
  explicit GameClientFactory(match::NetworkingConfig networkingConfig)
      : _networkingConfig(std::move(networkingConfig)) {}

  // The client handles messages at the start of each frame, as long as it is alive.
  std::shared_ptr<match::IGameClient> CreateConnectionClient(match::ConnectionAPI api) const;

 private:
  const match::NetworkingConfig _networkingConfig;
};

}  // namespace net
