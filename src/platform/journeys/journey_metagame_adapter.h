#pragma once

#include "engine/core/event.h"

namespace platform {

class MetagameConnection;
struct PlayerJourneyState;

// What journeys need of a game's connection to its metagame server.
class IPlayerJourneyMetagameAdapter : public core::Object {
 public:
  core::Event<> OnConnected;  // also after a reconnection
  virtual bool IsConnected() const = 0;

  // Calls `take` for each push on this route, also after reconnections, until the returned connection is
  // destroyed.
  [[nodiscard]] virtual core::Connection Subscribe(const std::string& route,
                                                   std::function<void(const PlayerJourneyState&)> take) = 0;
};

// For games that use the platform's own connection.
std::shared_ptr<IPlayerJourneyMetagameAdapter> AdaptMetagameConnection(
    std::shared_ptr<MetagameConnection> connection);

}  // namespace platform
