/*
 * Lets player journeys listen to a MetagameConnection through the narrower
 * IPlayerJourneyMetagameAdapter. First connections and reconnections both arrive as OnConnected,
 * while pushes on a route go from the connection straight to the subscriber's callback. The
 * adapter and each subscription share ownership of the connection.
 */
#include "platform/journeys/journey_metagame_adapter.h"

#include "platform/metagame/metagame_connection.h"
#include "platform/rules/journey_records.h"

namespace platform {

namespace {

class PlayerJourneyMetagameConnectionAdapter final : public IPlayerJourneyMetagameAdapter {
 public:
  explicit PlayerJourneyMetagameConnectionAdapter(std::shared_ptr<MetagameConnection> connection)
      : _connection(std::move(connection)) {
    // Both events lead to the same Tell, so a listener that refreshes on OnConnected also catches
    // up after a dropped connection. The connection must not be null, as it is used here at once.
    _connection->OnConnected.Add<&PlayerJourneyMetagameConnectionAdapter::Tell>(this);
    _connection->OnReconnected.Add<&PlayerJourneyMetagameConnectionAdapter::Tell>(this);
  }

  bool IsConnected() const override { return _connection->IsConnected(); }

  core::Connection Subscribe(const std::string& route,
                             std::function<void(const PlayerJourneyState&)> take) override {
    struct Subscription final : core::Connection::Link {
      // Clears the whole route, not one callback, so a route can serve a single subscriber at a
      // time.
      void Disconnect() override { Server->ClearRouteSubscriptions(Route); }
      std::shared_ptr<MetagameConnection> Server;
      std::string Route;
    };
    _connection->ClearRouteSubscriptions(route);  // or each push would count twice
    _connection->Subscribe<PlayerJourneyState>(route, std::move(take));
    auto subscription = std::make_shared<Subscription>();
    subscription->Server = _connection;
    subscription->Route = route;
    return core::Connection(std::move(subscription));
  }

 private:
  void Tell() { OnConnected(); }

  const std::shared_ptr<MetagameConnection> _connection;
};

}  // namespace

std::shared_ptr<IPlayerJourneyMetagameAdapter> AdaptMetagameConnection(
    std::shared_ptr<MetagameConnection> connection) {
  return core::Make<PlayerJourneyMetagameConnectionAdapter>(std::move(connection));
}

}  // namespace platform
