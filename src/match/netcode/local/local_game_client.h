#pragma once

#include "match/netcode/local/loopback.h"
#include "match/netcode/messages/game_client.h"

namespace match {

// The client of a local match. Connecting never fails, and no connection is ever lost.
class LocalGameClient final : public IGameClient, public core::Object {
 public:
  explicit LocalGameClient(std::shared_ptr<Loopback> loopback) : _loopback(std::move(loopback)) {}
  ~LocalGameClient() override { LocalGameClient::Disconnect(); }

  using IGameClient::On;
  using IGameClient::Send;
  bool IsConnected() const override { return _connection != nullptr; }
  void Connect(const ConnectionInfo& connectionInfo, std::function<void()> success,
               std::function<void(const NetworkingError&)> failure) override;
  void Disconnect() override;
  void Send(const Packet& packet) override;
  void On(GameplayMsg code, MessageHandler callback) override { _handlers.Set(code, std::move(callback)); }
  void RemoveHandler(GameplayMsg code) override { _handlers.Remove(code); }

  int16_t CurrentLatency() const override { return 0; }
  void StartLatencyMonitor(int32_t, std::function<void(const ILatencyMonitor::Samples&)>) override {}
  void StopLatencyMonitor() override {}

  bool Receive(INetworkReader& packet);  // false when nobody handles it

 private:
  std::shared_ptr<Loopback> _loopback;
  std::shared_ptr<INetworkConnection> _connection;  // null while not connected
  HandlerTable<void(INetworkReader&)> _handlers;
};

}  // namespace match
