/*
 * Joins the endpoint, which does the network work, with the pool, which knows the connections of
 * players and bots. Call Configure, then Listen, then Update regularly, as events are handled only
 * there.
 */
#pragma once

#include "match/netcode/messages/networking_config.h"
#include "match/netcode/messages/server.h"
#include "net/bot_network_connection.h"
#include "net/udp_connection_pool.h"
#include "net/udp_endpoint.h"

namespace net {

// The match server's side of reliable UDP.
class UdpServer final : public match::IServer {
 public:
  explicit UdpServer(match::RunLater runLater);  // for the bots' delayed actions

  UdpConnectionPool& ConnectionPool() override { return _connectionPool; }
  void Configure(const match::NetworkingConfig& config) override { _config = config; }
  bool Listen(int32_t port) override;
  int32_t Port() const { return _endpoint ? _endpoint->Port() : 0; }
  void Update() override;
  void DisconnectAllConnections() override;
  void Stop() override;

 private:
  void Handle(const UdpEvent& event);
  void OnReceived(const ConnectionPtr& connection, std::span<const uint8_t> bytes);

  match::NetworkingConfig _config;
  // Null before Listen and after Stop. Connections refer to it weakly, so they don't keep the
  // socket open.
  std::shared_ptr<UdpEndpoint> _endpoint;
  UdpConnectionPool _connectionPool;
};

}  // namespace net
