#pragma once

#include "engine/core/ref.h"
#include "match/netcode/local/local_network_connection_pool.h"
#include "match/netcode/messages/run_later.h"
#include "match/netcode/messages/server.h"

namespace match {

class LocalGameClient;

// Connects clients and a match server in one process. Messages travel as the same bytes as on the network.
// `runLater` delivers them, so nothing sent in a step is received within the same step.
class Loopback final : public core::Object {
 public:
  explicit Loopback(RunLater runLater) : _runLater(std::move(runLater)) {}

  IServer::Handlers ServerHandlers;
  LocalNetworkConnectionPool ConnectionPool{*this};

  std::shared_ptr<INetworkConnection> Connect(LocalGameClient& client);
  void Disconnect(int32_t connectionId) { _clients.erase(connectionId); }

  void SendToServer(std::shared_ptr<INetworkConnection> from, const Packet& packet);
  void SendToClient(int32_t connectionId, const Packet& packet);
  void Defer(std::function<void()> action);  // dropped when the loopback is gone by then

 private:
  void DeliverToServer(const std::shared_ptr<INetworkConnection>& from, const Packet& packet);
  void DeliverToClient(int32_t connectionId, const Packet& packet);

  const RunLater _runLater;
  std::unordered_map<int32_t, core::Ref<LocalGameClient>> _clients;  // by their connection's id
};

}  // namespace match
