#include "net/udp_game_client.h"

#include "engine/core/ref.h"
#include "match/netcode/messages/byte_reader.h"

namespace net {

using match::NetworkingError;

UdpGameClient::UdpGameClient(const match::NetworkingConfig& networkingConfig,
                             std::shared_ptr<match::ILatencyMonitor> latencyMonitor)
    : _endpoint(networkingConfig), _latencyMonitor(std::move(latencyMonitor)) {}

UdpGameClient::~UdpGameClient() = default;

void UdpGameClient::Update() {
  const core::Life life = GetLife();
  for (const UdpEvent& event : _endpoint.TakeEvents()) {
    Handle(event);
    if (!life.IsAlive()) return;  // a handler has closed the match
  }
}

void UdpGameClient::Connect(const match::ConnectionInfo& connectionInfo, std::function<void()> success,
                            std::function<void(const NetworkingError&)> failure) {
  if (_state != State::Idle) return;
  _state = State::Connecting;
  _onConnectSuccess = std::move(success);
  _onConnectFailure = std::move(failure);
  _connection = _endpoint.Connect(connectionInfo.Host, static_cast<uint16_t>(connectionInfo.Port));
}

void UdpGameClient::Disconnect() {
  if (_state != State::Idle) _endpoint.Disconnect(_connection);
  _state = State::Idle;
  _connection = 0;
  _traffic = nullptr;
  _onConnectSuccess = nullptr;
  _onConnectFailure = nullptr;
}

void UdpGameClient::Send(const match::Packet& packet) {
  if (_state == State::Connected) return _endpoint.Send(_connection, packet);
  OnErrorHandler(NetworkingError("[ReliableUdp] sending data on null connection"));
}

void UdpGameClient::StartLatencyMonitor(
    int32_t period, std::function<void(const match::ILatencyMonitor::Samples&)> onComplete) {
  const auto roundTripTime = [self = core::Ref<UdpGameClient>(this)] {
    return self && self->_traffic ? self->_traffic->RoundTripTime.load() : -1;
  };
  _latencyMonitor->StartMonitoring(roundTripTime, static_cast<float>(period), std::move(onComplete));
}

void UdpGameClient::Handle(const UdpEvent& event) {
  if (event.kind == UdpEvent::Kind::SocketError) {
    return OnErrorHandler(NetworkingError(event.code, "[ReliableUdp] network error"));
  }
  if (event.connection != _connection) return;
  switch (event.kind) {
    case UdpEvent::Kind::Connected: {
      _state = State::Connected;
      _traffic = event.traffic;
      _onConnectFailure = nullptr;
      if (const auto success = std::exchange(_onConnectSuccess, nullptr)) success();
      break;
    }
    case UdpEvent::Kind::Disconnected: OnClosed(event.code); break;
    case UdpEvent::Kind::Received: OnReceived(event.Bytes()); break;
    default: break;
  }
}

void UdpGameClient::OnClosed(int32_t reason) {
  const bool wasConnecting = _state == State::Connecting;
  const auto failure = std::move(_onConnectFailure);
  _state = State::Idle;
  Disconnect();
  if (!wasConnecting) {
    OnDisconnectedHandler(NetworkingError(reason, "[ReliableUdp] Player disconnected"));
  } else if (failure) {
    failure(NetworkingError(reason, "[ReliableUdp] Error on player connect"));
  }
}

void UdpGameClient::OnReceived(std::span<const uint8_t> bytes) {
  match::GameplayMsg code{};
  try {
    match::ByteReader reader(bytes);
    code = reader.ReadMessageType();
    if (const auto handler = _handlers.Find(code)) return (*handler)(reader);
  } catch (const match::PacketError& error) {
    return OnErrorHandler(NetworkingError(static_cast<int32_t>(code), error));
  }
  OnUnregisteredMessageErrorHandler(
      NetworkingError(static_cast<int32_t>(code), "[ReliableUdp] no handler registered for message type"));
}

}  // namespace net
