/*
 * Carries packets between local clients and the server's handlers. Both directions go through
 * Defer, which hands the work to `_runLater`; the Deliver methods then decode the bytes and look
 * up the receiver. Because that lookup happens on delivery, a handler or client that was removed
 * after the sending no longer gets the packet. Undeliverable packets are logged and dropped.
 */
#include "match/netcode/local/loopback.h"

#include "engine/core/log.h"
#include "match/netcode/local/local_game_client.h"
#include "match/netcode/messages/byte_reader.h"

namespace match {

std::shared_ptr<INetworkConnection> Loopback::Connect(LocalGameClient& client) {
  auto connection = ConnectionPool.CreateConnection();
  _clients[connection->ConnectionId()] = &client;
  return connection;
}

void Loopback::Defer(std::function<void()> action) {
  // The reference is tested when the action runs, not now. The actions below capture a bare `this`
  // and rely on that test. An empty action is skipped too.
  const auto run = [self = core::Ref<Loopback>(this), action = std::move(action)] {
    if (self && action) action();
  };
  _runLater(run, 0);
}

void Loopback::SendToServer(std::shared_ptr<INetworkConnection> from, const Packet& packet) {
  // The packet is copied, since the caller's may be gone by delivery. Holding `from` keeps the
  // sender's connection alive until then, even if the client disconnects.
  Defer([this, from = std::move(from), packet] { DeliverToServer(from, packet); });
}

void Loopback::SendToClient(int32_t connectionId, const Packet& packet) {
  Defer([=, this] { DeliverToClient(connectionId, packet); });
}

void Loopback::DeliverToServer(const std::shared_ptr<INetworkConnection>& from, const Packet& packet) {
  ByteReader reader(packet.Bytes());
  // This moves the reader past the code, so the handler starts at the body.
  const GameplayMsg code = reader.ReadMessageType();
  if (const auto handler = ServerHandlers.Find(code)) {
    (*handler)({from, reader});
  } else {
    logging::Error("Local Server is not registered for message type = {messageType}", {code});
  }
}

void Loopback::DeliverToClient(int32_t connectionId, const Packet& packet) {
  const auto client = _clients.find(connectionId);
  // The id is missing after Disconnect, for example when a packet was still waiting at that
  // moment.
  if (client == _clients.end() || !client->second) {
    logging::Error("Local Server doesn't know about connid = {connectionId}", {connectionId});
  } else if (ByteReader reader(packet.Bytes()); !client->second->Receive(reader)) {
    logging::Error("Client Handler on Local Server is not registered for message type = {messageType}",
                   {packet.Code()});
  }
}

}  // namespace match
