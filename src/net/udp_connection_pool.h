#pragma once

#include "match/netcode/messages/network_connection_pool.h"

namespace net {

// The players connected to a server. Also creates the connections of its bots.
class UdpConnectionPool final : public match::INetworkConnectionPool {
 public:
  using ConnectionPtr = std::shared_ptr<match::INetworkConnection>;

  explicit UdpConnectionPool(std::function<ConnectionPtr(int32_t connectionId)> makeBotConnection)
      : _makeBotConnection(std::move(makeBotConnection)) {}

  ConnectionPtr CreateBotConnection() override { return _makeBotConnection(--_lastBot); }
  ConnectionPtr FindConnection(int32_t connectionId) override;
  std::vector<ConnectionPtr> Connections() const override;
  int32_t ConnectionsCount() const override { return static_cast<int32_t>(_connections.size()); }
  void SetupMatchTags(std::function<match::MatchTags(int32_t)> connectionIdToMatchTags) override {
    _getTags = std::move(connectionIdToMatchTags);
  }

  void Add(ConnectionPtr connection) { _connections[connection->ConnectionId()] = std::move(connection); }
  ConnectionPtr Remove(int32_t connectionId);  // null when it isn't there
  ConnectionPtr Get(int32_t connectionId) const;

 private:
  std::map<int32_t, ConnectionPtr> _connections;  // in order of arrival
  std::function<ConnectionPtr(int32_t)> _makeBotConnection;
  std::function<match::MatchTags(int32_t)> _getTags;
  int32_t _lastBot = 0;
};

}  // namespace net
