/*
 * Connects a local match's client to the server through the loopback, which carries packets both
 * ways. `_connection` is the only connection state: it is set as soon as Connect returns, while
 * `success` runs later. Receive is called by the loopback for each packet that arrives for this
 * client.
 */
#include "match/netcode/local/local_game_client.h"

namespace match {

void LocalGameClient::Connect(const ConnectionInfo&, std::function<void()> success,
                              std::function<void(const NetworkingError&)>) {
  // A second call while connected returns without calling `success`.
  if (_connection) return;
  _connection = _loopback->Connect(*this);
  _loopback->Defer(std::move(success));
}

void LocalGameClient::Disconnect() {
  // The member is cleared first, so a repeated call, such as the destructor's after an explicit
  // Disconnect, does nothing.
  if (const auto connection = std::exchange(_connection, nullptr)) {
    _loopback->Disconnect(connection->ConnectionId());
  }
}

void LocalGameClient::Send(const Packet& packet) {
  if (_connection) _loopback->SendToServer(_connection, packet);
}

bool LocalGameClient::Receive(INetworkReader& packet) {
  // Reading the code here leaves the reader at the start of the body, where handlers expect it.
  // The pointer keeps the handler alive even if it removes itself.
  const auto handler = _handlers.Find(packet.ReadMessageType());
  if (handler) (*handler)(packet);
  return handler != nullptr;
}

}  // namespace match
