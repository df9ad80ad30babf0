#pragma once

#include "match/netcode/messages/game_client.h"
#include "match/netcode/messages/handler_table.h"
#include "net/udp_endpoint.h"

namespace net {

// A player's connection to a match server over reliable UDP. Call Update once a frame: everything that has
// come in is handled there.
class UdpGameClient final : public match::IGameClient, public core::Object {
 public:
  UdpGameClient(const match::NetworkingConfig& networkingConfig,
                std::shared_ptr<match::ILatencyMonitor> latencyMonitor);
  ~UdpGameClient() override;

  void Update();

  using IGameClient::On;
  using IGameClient::Send;
  bool IsConnected() const override { return _state == State::Connected; }
  void Connect(const match::ConnectionInfo& connectionInfo, std::function<void()> success,
               std::function<void(const match::NetworkingError&)> failure) override;
  void Disconnect() override;
  void Send(const match::Packet& packet) override;
  void On(match::GameplayMsg code, MessageHandler callback) override {
    _handlers.Set(code, std::move(callback));
  }
  void RemoveHandler(match::GameplayMsg code) override { _handlers.Remove(code); }

  int16_t CurrentLatency() const override { return _latencyMonitor->CurrentLatency(); }
  void StartLatencyMonitor(int32_t period,
                           std::function<void(const match::ILatencyMonitor::Samples&)> onComplete) override;
  void StopLatencyMonitor() override { _latencyMonitor->StopMonitoring(); }

 private:
  enum class State { Idle, Connecting, Connected };

  void Handle(const UdpEvent& event);
  void OnClosed(int32_t reason);
  void OnReceived(std::span<const uint8_t> bytes);

  void Forget();
  void StartMetrics() const;

  const match::NetworkingConfig _networkingConfig;
  std::shared_ptr<UdpEndpoint> _endpoint;  // of the latest connection
  std::shared_ptr<match::ILatencyMonitor> _latencyMonitor;
  match::HandlerTable<void(match::INetworkReader&)> _handlers;

  State _state = State::Idle;
  match::ConnectionInfo _connectionInfo;
  int32_t _connection = 0;  // 0 if there is none: late events of an ended one are ignored
  std::shared_ptr<const ConnectionTraffic> _traffic;
  std::function<void()> _onConnectSuccess;
  std::function<void(const match::NetworkingError&)> _onConnectFailure;
};

}  // namespace net
