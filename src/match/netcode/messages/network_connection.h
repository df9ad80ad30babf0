#pragma once

#include "match/netcode/messages/match_tags.h"
#include "match/netcode/messages/packet.h"

namespace match {

// A peer, as the server sees it. Compare connections by their ids: people have ids from 1 up, which are never
// reused, bots from −1 down, and 0 is nobody.
class INetworkConnection {
 public:
  virtual ~INetworkConnection() = default;
  virtual int32_t ConnectionId() const = 0;

  // Sends reliably and in order. Returns whether the transport accepted the packet, not whether it arrives.
  virtual bool Send(const Packet& packet) = 0;
  bool Send(GameplayMsg code, const IGameplayMessage& body) { return Send(Packet(code, body)); }
  bool Send(const INetworkWriter& writer) { return Send(Packet(writer)); }

  virtual void Disconnect() = 0;
  // Connections begin outside any match, and are closed if they stay outside for long.
  virtual void SetInMatch(bool) {}
  // Reports the connection's traffic as metrics with these tags.
  virtual void ReportDisconnectedMetrics(const MatchTags::Tags& tags) = 0;
};

// Stands in for a peer that has left, or never came. Packets sent to it are discarded.
class NullNetworkConnection final : public INetworkConnection {
 public:
  using INetworkConnection::Send;
  int32_t ConnectionId() const override { return 0; }
  bool Send(const Packet&) override { return true; }
  void Disconnect() override {}
  void ReportDisconnectedMetrics(const MatchTags::Tags&) override {}
};

}  // namespace match
