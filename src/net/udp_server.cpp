/*
 * Runs the server's side of the connections: Listen opens the endpoint, and Update takes its
 * events and keeps the pool in step with them. A Connected event adds a connection, a Disconnected
 * one removes it, and messages in between go through OnReceived to the handler for their type.
 */
#include "net/udp_server.h"

#include "engine/core/log.h"
#include "match/netcode/messages/byte_reader.h"
#include "net/udp_network_connection.h"

namespace net {

using match::NetworkingError;

UdpServer::UdpServer(match::RunLater runLater)
    : _connectionPool([this, runLater = std::move(runLater)](int32_t id) {
        return std::make_shared<BotNetworkConnection>(id, core::Ref<IServer>(this), runLater);
      }) {}

bool UdpServer::Listen(int32_t port) {
  // The endpoint keeps its own copy of the configuration, so Configure must be called before this
  // to have an effect.
  _endpoint = std::make_shared<UdpEndpoint>(_config);
  return _endpoint->Listen(static_cast<uint16_t>(port));
}

void UdpServer::Update() {
  if (!_endpoint) return;
  for (const UdpEvent& event : _endpoint->TakeEvents()) {
    // An error in one player's message must not affect the others.
    try {
      Handle(event);
    } catch (const std::exception& error) {
      logging::Error(error, "Could not handle what connection {connectionId} sent", {event.connection});
    }
  }
}

void UdpServer::DisconnectAllConnections() {
  // For players this only asks the endpoint. They leave the pool when their Disconnected events
  // come in, so Update must go on being called.
  for (const auto& connection : _connectionPool.Connections()) connection->Disconnect();
}

void UdpServer::Stop() {
  // Without an endpoint, Update takes no more events. The pool is therefore emptied here, and
  // OnDisconnectedHandler isn't called for these connections.
  _endpoint = nullptr;
  for (const auto& connection : _connectionPool.Connections())
    _connectionPool.Remove(connection->ConnectionId());
}

void UdpServer::Handle(const UdpEvent& event) {
  switch (event.kind) {
    case UdpEvent::Kind::Connected: {
      const auto connection =
          std::make_shared<UdpNetworkConnection>(event.connection, _endpoint, event.traffic);
      // Comes before the handler, so that the handler already finds the connection in the pool.
      _connectionPool.Add(connection);
      OnConnectedHandler(connection);
      break;
    }
    case UdpEvent::Kind::Refused:
      OnConnectErrorHandler(
          0, NetworkingError(1, "ReliableUdp Server rejected connection request from " + event.address));
      break;
    case UdpEvent::Kind::Disconnected:
      // Remove yields nothing for a connection that has already left the pool, so its end isn't
      // reported twice.
      if (const auto connection = _connectionPool.Remove(event.connection)) OnDisconnectedHandler(connection);
      break;
    case UdpEvent::Kind::Received:
      if (const auto connection = _connectionPool.Get(event.connection))
        OnReceived(connection, event.Bytes());
      break;
    case UdpEvent::Kind::SocketError:
      OnDataErrorHandler(
          std::make_shared<match::NullNetworkConnection>(),
          NetworkingError(event.code, "Socket error: " + std::system_category().message(event.code)));
      break;
  }
}

void UdpServer::OnReceived(const ConnectionPtr& connection, std::span<const uint8_t> bytes) {
  match::GameplayMsg code{};
  try {
    match::ByteReader reader(bytes);
    code = reader.ReadMessageType();
    if (const auto handler = handlers.Find(code)) {
      (*handler)({connection, reader});
      return;
    }
  } catch (const match::PacketError& error) {
    // Also gets a PacketError thrown by the handler itself. The code is still 0 if the type
    // couldn't be read.
    return OnDataErrorHandler(connection, NetworkingError(static_cast<int32_t>(code), error));
  }
  const std::string number = std::to_string(static_cast<int32_t>(code));
  OnUnknownMessageTypeErrorHandler(
      connection,
      NetworkingError(static_cast<int32_t>(code), "No handler registered for message type " + number + " (" +
                                                      std::string(GetMsgName(code)) + ")"));
}

}  // namespace net
