#pragma once

#include "match/netcode/messages/network_connection_pool.h"

namespace match {

class Loopback;

// The connections of a local server. Bots get null connections, because they play without messages.
class LocalNetworkConnectionPool final : public INetworkConnectionPool {
 public:
  using ConnectionPtr = std::shared_ptr<INetworkConnection>;

  explicit LocalNetworkConnectionPool(Loopback& loopback) : _loopback(loopback) {}

  ConnectionPtr CreateConnection();
  ConnectionPtr CreateBotConnection() override { return std::make_shared<NullNetworkConnection>(); }
  ConnectionPtr FindConnection(int32_t connectionId) override;
  std::vector<ConnectionPtr> Connections() const override { return _connections; }
  int32_t ConnectionsCount() const override { return static_cast<int32_t>(_connections.size()); }
  void SetupMatchTags(std::function<MatchTags(int32_t)>) override {}

 private:
  Loopback& _loopback;
  std::vector<ConnectionPtr> _connections;  // with ids 1, 2, 3 and so on
};

}  // namespace match
