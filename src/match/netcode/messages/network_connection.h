#pragma once

#include "match/netcode/messages/match_tags.h"
#include "match/netcode/messages/packet.h"

namespace match {

// One peer, as the server sees it. Compare connections by their ids: people count from 1 and an id is never
// used again, bots count down from −1, and 0 is nobody.
class INetworkConnection {
 public:
  virtual ~INetworkConnection() = default;
  virtual int32_t ConnectionId() const = 0;

  // Reliably and in order. True when the transport took the packet, whether or not it will arrive.
  virtual bool Send(const Packet& packet) = 0;
  bool Send(GameplayMsg code, const IGameplayMessage& body) { return Send(Packet(code, body)); }
  bool Send(const INetworkWriter& writer) { return Send(Packet(writer)); }

  virtual void Disconnect() = 0;
  // Whoever is in no match for long is disconnected. People who just connected are in none.
  virtual void SetInMatch(bool) {}
  // What the connection has carried, as metrics with these tags.
  virtual void ReportDisconnectedMetrics(const MatchTags::Tags& tags) = 0;
};

// Stands for whoever has left, or never came: what is sent to it vanishes.
class NullNetworkConnection final : public INetworkConnection {
 public:
  using INetworkConnection::Send;
  int32_t ConnectionId() const override { return 0; }
  bool Send(const Packet&) override { return true; }
  void Disconnect() override {}
  void ReportDisconnectedMetrics(const MatchTags::Tags&) override {}
};

}  // namespace match
