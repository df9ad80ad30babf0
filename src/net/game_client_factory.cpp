#include "net/game_client_factory.h"

#include "engine/core/frame.h"
#include "net/latency_monitor.h"
#include "net/udp_game_client.h"

namespace net {

// The parameter is ignored, because there is only one transport.
std::shared_ptr<match::IGameClient> GameClientFactory::CreateConnectionClient(match::ConnectionAPI) const {
  struct Polled {
    explicit Polled(const match::NetworkingConfig& config)
        : client(config, std::make_shared<LatencyMonitor>()) {}
    UdpGameClient client;
    core::Connection update;
  };
  const auto polled = std::make_shared<Polled>(_networkingConfig);
  // Keeps the client alive during its update, because a handler may release it.
  polled->update =
      core::Frame::Add(core::Phase::Dispatch, "match connection", [weak = std::weak_ptr(polled)] {
        if (const auto held = weak.lock()) held->client.Update();
      });
  return {polled, &polled->client};
}

}  // namespace net
