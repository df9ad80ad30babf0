#pragma once

#include "engine/core/ref.h"
#include "match/netcode/messages/network_connection.h"

namespace match {

class Loopback;

// A client in the same process, as the server sees it.
class LocalNetworkConnection final : public INetworkConnection {
 public:
  LocalNetworkConnection(int32_t id, core::Ref<Loopback> loopback) : _id(id), _loopback(loopback) {}

  using INetworkConnection::Send;
  int32_t ConnectionId() const override { return _id; }
  bool Send(const Packet& packet) override;
  void Disconnect() override {}
  void ReportDisconnectedMetrics(const MatchTags::Tags&) override {}

 private:
  const int32_t _id;
  const core::Ref<Loopback> _loopback;
};

}  // namespace match
