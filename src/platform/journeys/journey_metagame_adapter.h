#pragma once

#include "engine/core/event.h"

namespace platform {

class MetagameConnection;
struct PlayerJourneyState;

// What journeys need of a game's connection to its metagame server.
class IPlayerJourneyMetagameAdapter : public core::Object {
 public:
  core::Event<> OnConnected;  // also again, after a loss
  virtual bool IsConnected() const = 0;

  // What the server sends unasked, over all losses, as long as the connection that this returns lives.
  [[nodiscard]] virtual core::Connection Subscribe(const std::string& route,
                                                   std::function<void(const PlayerJourneyState&)> take) = 0;
};

// For games that use the platform's own connection.
std::shared_ptr<IPlayerJourneyMetagameAdapter> AdaptMetagameConnection(
    std::shared_ptr<MetagameConnection> connection);

}  // namespace platform
