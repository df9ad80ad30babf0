/*
 * Replaces the network in client tests. Connect just stores its callbacks, and the test later
 * calls Accept or Fail to decide the outcome, so a Connect must come first. Packets sent are
 * recorded, and Receive passes a packet to the handler registered for its code, as if it had come
 * from the server.
 */
#pragma once

#include "match/netcode/messages/byte_reader.h"
#include "match/netcode/messages/game_client.h"
#include "match/netcode/messages/handler_table.h"

namespace match::testing {

// A transport at whose other end is the test.
struct FakeGameClient final : IGameClient {
  using IGameClient::On;
  using IGameClient::Send;
  bool IsConnected() const override { return connected; }
  void Connect(const ConnectionInfo&, std::function<void()> success,
               std::function<void(const NetworkingError&)> failure) override {
    onConnected = std::move(success);
    onFailed = std::move(failure);
  }
  void Disconnect() override { connected = false; }
  // Packets are recorded even while disconnected, so a test can tell whether the client itself
  // held one back.
  void Send(const Packet& packet) override { sent.push_back(packet); }
  void On(GameplayMsg code, MessageHandler callback) override { handlers.Set(code, std::move(callback)); }
  void RemoveHandler(GameplayMsg code) override { handlers.Remove(code); }
  int16_t CurrentLatency() const override { return 0; }
  void StartLatencyMonitor(int32_t, std::function<void(const ILatencyMonitor::Samples&)>) override {}
  void StopLatencyMonitor() override {}

  void Accept() {
    // Set before the callback, which may already send and ask whether the transport is connected.
    connected = true;
    onConnected();
  }
  void Fail(int32_t code, const std::string& message) { onFailed(NetworkingError(code, message)); }
  void Lose() {
    // Listeners must find the transport offline when they hear of the loss.
    connected = false;
    OnDisconnectedHandler(NetworkingError(3, "lost"));
  }
  // Returns false if nothing listens to this message.
  bool Receive(const Packet& packet) {
    const auto handler = handlers.Find(packet.Code());
    ByteReader body(packet.Body());
    if (handler) (*handler)(body);
    // The handler was looked up before the call, so one that removes itself while running still
    // counts as found.
    return handler != nullptr;
  }

  bool connected = false;
  std::vector<Packet> sent;
  std::function<void()> onConnected;
  std::function<void(const NetworkingError&)> onFailed;
  HandlerTable<void(INetworkReader&)> handlers;
};

}  // namespace match::testing
