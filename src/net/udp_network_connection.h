/*
 * Ties a connection's id to the endpoint that carries it and to its traffic counters. None of the
 * three changes after construction, so an object stands for one connection only and a returning
 * player gets a new one.
 */
#pragma once

#include "match/netcode/messages/network_connection.h"
#include "net/udp_endpoint.h"

namespace net {

// A player's connection, on the server.
class UdpNetworkConnection final : public match::INetworkConnection {
 public:
  UdpNetworkConnection(int32_t id, std::weak_ptr<UdpEndpoint> endpoint,
                       std::shared_ptr<const ConnectionTraffic> traffic)
      : _id(id), _endpoint(std::move(endpoint)), _traffic(std::move(traffic)) {}

  using INetworkConnection::Send;
  int32_t ConnectionId() const override { return _id; }
  bool Send(const match::Packet& packet) override;
  void Disconnect() override;
  void SetInMatch(bool isInMatch) override;
  void ReportDisconnectedMetrics(const match::MatchTags::Tags& tags) override;

 private:
  const int32_t _id;
  const std::weak_ptr<UdpEndpoint> _endpoint;  // gone once the server has stopped
  // Shared ownership keeps the counts readable after the endpoint is gone.
  const std::shared_ptr<const ConnectionTraffic> _traffic;
};

}  // namespace net
