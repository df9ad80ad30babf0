#pragma once

#include "engine/core/ref.h"
#include "match/netcode/messages/run_later.h"
#include "match/netcode/messages/server.h"

namespace net {

// A bot's connection on the server. To the match, the bot is a player like any other: it reports ready when
// the match has been prepared, and leaves when the match has ended. It ignores all other messages.
class BotNetworkConnection final : public match::INetworkConnection {
 public:
  BotNetworkConnection(int32_t id, core::Ref<match::IServer> server, match::RunLater runLater)
      : _id(id), _server(server), _runLater(std::move(runLater)) {}

  using INetworkConnection::Send;
  int32_t ConnectionId() const override { return _id; }
  bool Send(const match::Packet& packet) override;
  void Disconnect() override {}
  void ReportDisconnectedMetrics(const match::MatchTags::Tags&) override {}

 private:
  // Runs `action` with a new connection of the same id, because this object may be gone by then.
  void Schedule(float afterSeconds, void (*action)(match::IServer&, match::IServer::ConnectionPtr));

  const int32_t _id;
  const core::Ref<match::IServer> _server;
  const match::RunLater _runLater;
};

}  // namespace net
