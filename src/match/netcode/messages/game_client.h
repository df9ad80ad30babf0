#pragma once

#include "engine/core/event.h"
#include "match/netcode/messages/connection_info.h"
#include "match/netcode/messages/i_latency_monitor.h"
#include "match/netcode/messages/network_reader.h"
#include "match/netcode/messages/networking_error.h"
#include "match/netcode/messages/packet.h"

namespace match {

// The client side of a transport: one connection to a match server. All callbacks and events come on the main
// thread. The destructor closes the connection.
class IGameClient {
 public:
  using MessageHandler = std::function<void(INetworkReader&)>;

  virtual ~IGameClient() = default;

  core::Event<const NetworkingError&> OnDisconnectedHandler;  // connection lost; not raised by Disconnect()
  core::Event<const NetworkingError&> OnErrorHandler;
  core::Event<const NetworkingError&> OnUnregisteredMessageErrorHandler;  // the error's code is the packet's

  virtual bool IsConnected() const = 0;
  // Calls `success` or `failure` later. No-op while connecting or connected.
  virtual void Connect(const ConnectionInfo& connectionInfo, std::function<void()> success,
                       std::function<void(const NetworkingError&)> failure) = 0;
  virtual void Disconnect() = 0;

  virtual void Send(const Packet& packet) = 0;
  void Send(GameplayMsg code, const IGameplayMessage& message) { Send(Packet(code, message)); }

  // Sets the code's only handler. Its reader starts just after the code and is valid while the handler runs.
  virtual void On(GameplayMsg code, MessageHandler callback) = 0;
  template <std::derived_from<IGameplayMessage> T, std::invocable<T> Callback>
  void On(GameplayMsg code, Callback callback) {
    On(code, MessageHandler([callback = std::move(callback)](INetworkReader& reader) mutable {
         callback(reader.ReadMessage<T>());
       }));
  }
  virtual void RemoveHandler(GameplayMsg code) = 0;

  virtual int16_t CurrentLatency() const = 0;  // round trip in milliseconds; 0 when unknown
  virtual void StartLatencyMonitor(int32_t period,
                                   std::function<void(const ILatencyMonitor::Samples&)> onComplete) = 0;
  virtual void StopLatencyMonitor() = 0;
};

}  // namespace match
