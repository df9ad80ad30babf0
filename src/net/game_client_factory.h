#pragma once

#include "match/netcode/messages/connection_api.h"
#include "match/netcode/messages/game_client.h"
#include "match/netcode/messages/networking_config.h"

namespace net {

// Makes the transport for a client's match.
class GameClientFactory {
 public:
  explicit GameClientFactory(match::NetworkingConfig networkingConfig)
      : _networkingConfig(std::move(networkingConfig)) {}

  // Receives at the start of every frame, as long as somebody holds it.
  std::shared_ptr<match::IGameClient> CreateConnectionClient(match::ConnectionAPI api) const;

 private:
  const match::NetworkingConfig _networkingConfig;
};

}  // namespace net
