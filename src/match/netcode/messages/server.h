#pragma once

#include "engine/core/event.h"
#include "match/netcode/messages/handler_table.h"
#include "match/netcode/messages/network_connection_pool.h"
#include "match/netcode/messages/network_message.h"
#include "match/netcode/messages/networking_error.h"

namespace match {

struct NetworkingConfig;

// A status code, 200 when all went well, and what went wrong otherwise.
using HandlerResult = std::pair<int32_t, std::string>;

// The server side of a transport. Everything it reports is called from inside Update, on the main thread.
class IServer : public core::Object {
 public:
  using ConnectionPtr = std::shared_ptr<INetworkConnection>;
  using Handlers = HandlerTable<HandlerResult(const NetworkMessage&)>;

  core::Event<ConnectionPtr> OnConnectedHandler;
  core::Event<int32_t, const NetworkingError&> OnConnectErrorHandler;  // if refused, the connection id is 0
  core::Event<ConnectionPtr> OnDisconnectedHandler;
  core::Event<ConnectionPtr, const NetworkingError&> OnDataErrorHandler;  // a socket error or a broken packet
  core::Event<ConnectionPtr, const NetworkingError&>
      OnUnknownMessageTypeErrorHandler;  // the error's code is the packet's

  void RegisterHandler(GameplayMsg code, Handlers::Handler handler) {
    handlers.Set(code, std::move(handler));
  }
  void UnregisterHandler(GameplayMsg code) { handlers.Remove(code); }
  Handlers handlers;

  virtual INetworkConnectionPool& ConnectionPool() = 0;
  ConnectionPtr FindConnection(int32_t connectionId) { return ConnectionPool().FindConnection(connectionId); }

  virtual void Configure(const NetworkingConfig& config) = 0;
  virtual bool Listen(int32_t port) = 0;  // false if the port isn't available
  virtual void Update() = 0;
  virtual void DisconnectAllConnections() = 0;
  virtual void Stop() = 0;
};

}  // namespace match
