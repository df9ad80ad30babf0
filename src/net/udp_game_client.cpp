/*
 * Turns the endpoint's events into the callbacks of one connection. Connect makes a fresh endpoint
 * and leaves Idle for Connecting, a Connected event completes this, and Disconnect or a
 * Disconnected event leads back to Idle through Forget. Messages go from Update through Handle to
 * the handler registered for their type. Callbacks run inside Update and may end or replace the
 * connection, so the members are brought up to date before each result is reported.
 */
#include "net/udp_game_client.h"

#include "engine/core/log.h"
#include "engine/core/ref.h"
#include "match/netcode/messages/byte_reader.h"
#include "net/metrics/net_metrics.h"

namespace net {

using match::NetworkingError;

UdpGameClient::UdpGameClient(const match::NetworkingConfig& networkingConfig,
                             std::shared_ptr<match::ILatencyMonitor> latencyMonitor)
    : _networkingConfig(networkingConfig), _latencyMonitor(std::move(latencyMonitor)) {}

UdpGameClient::~UdpGameClient() {
  if (_state == State::Connected) NetMetricsSW::Stop(NetMetricsGameRoom::Gameplay);
}

void UdpGameClient::Update() {
  const std::shared_ptr<UdpEndpoint> endpoint = _endpoint;
  if (!endpoint) return;
  const core::Life life = GetLife();
  for (const UdpEvent& event : endpoint->TakeEvents()) {
    // An error in one message must not affect the others.
    try {
      Handle(event);
    } catch (const std::exception& error) {
      logging::Error(error, "Could not handle what the match server sent");
    }
    // The life is tested first, as _endpoint can't be read once the client is gone. The local copy
    // keeps the old endpoint alive for this comparison; its remaining events are dropped.
    if (!life.IsAlive() || _endpoint != endpoint) return;  // a handler has left or reconnected
  }
}

void UdpGameClient::Connect(const match::ConnectionInfo& connectionInfo, std::function<void()> success,
                            std::function<void(const NetworkingError&)> failure) {
  // A call during an attempt or a connection does nothing, and neither of its callbacks is called.
  if (_state != State::Idle) return;
  _state = State::Connecting;
  _onConnectSuccess = std::move(success);
  _onConnectFailure = std::move(failure);
  _connectionInfo = connectionInfo;
  // Uses another port, because late packets for the last connection would end this one.
  _endpoint = std::make_shared<UdpEndpoint>(_networkingConfig);
  _connection = _endpoint->Connect(connectionInfo.Host, static_cast<uint16_t>(connectionInfo.Port));
}

void UdpGameClient::Disconnect() {
  NetMetricsSW::Stop(NetMetricsGameRoom::Gameplay);
  if (_state != State::Idle) _endpoint->Disconnect(_connection);
  Forget();
}

// Leaves the endpoint in place, because its thread may still have to send what is queued before it
// disconnects. Handlers stay registered for the next connection.
void UdpGameClient::Forget() {
  _state = State::Idle;
  _connection = 0;
  _traffic = nullptr;
  _onConnectSuccess = nullptr;
  _onConnectFailure = nullptr;
}

void UdpGameClient::Send(const match::Packet& packet) {
  if (_state == State::Connected) return _endpoint->Send(_connection, packet);
  OnErrorHandler(NetworkingError("[ReliableUdp] sending data on null connection"));
}

void UdpGameClient::StartLatencyMonitor(
    int32_t period, std::function<void(const match::ILatencyMonitor::Samples&)> onComplete) {
  const auto roundTripTime = [self = core::Ref<UdpGameClient>(this)] {
    // -1 means that there is no connection. The traffic is looked up at each call, so the monitor
    // follows the client to a later connection.
    return self && self->_traffic ? self->_traffic->RoundTripTime.load() : -1;
  };
  _latencyMonitor->StartMonitoring(roundTripTime, static_cast<float>(period), std::move(onComplete));
}

void UdpGameClient::Handle(const UdpEvent& event) {
  if (event.kind == UdpEvent::Kind::SocketError) {
    return OnErrorHandler(NetworkingError(event.code, core::Error("[ReliableUdp] network error")));
  }
  if (event.connection != _connection) return;
  switch (event.kind) {
    case UdpEvent::Kind::Connected: {
      _state = State::Connected;
      _traffic = event.traffic;
      _onConnectFailure = nullptr;
      StartMetrics();
      // The member is emptied before the call, so the callback can disconnect or connect again
      // without destroying the function that is running.
      if (const auto success = std::exchange(_onConnectSuccess, nullptr)) success();
      break;
    }
    case UdpEvent::Kind::Disconnected: OnClosed(event.code); break;
    case UdpEvent::Kind::Received: OnReceived(event.Bytes()); break;
    default: break;
  }
}

void UdpGameClient::OnClosed(int32_t reason) {
  // Forget resets the state and both callbacks, so what is needed of them is taken out first. A
  // callback then finds the client Idle and can call Connect at once.
  const bool wasConnecting = _state == State::Connecting;
  const auto failure = std::move(_onConnectFailure);
  Forget();
  if (!wasConnecting) {
    NetMetricsSW::ConnectionStateChanged(NetMetricsGameRoom::Gameplay,
                                         NetMetricsSW::ConnectionState::Disconnected, false);
    OnDisconnectedHandler(NetworkingError(reason, "[ReliableUdp] Player disconnected"));
  } else if (failure) {
    failure(NetworkingError(reason, "[ReliableUdp] Error on player connect"));
  }
}

void UdpGameClient::StartMetrics() const {
  // These functions share the traffic counters, which therefore outlive Forget. Loss is cut to
  // whole percent: 2.9 becomes 2.
  NetMetricsSW::Initialize(
      {.RTT = [traffic = _traffic] { return traffic->RoundTripTime.load(); },
       .Loss = [traffic = _traffic] { return static_cast<int32_t>(traffic->LossPercent()); },
       .RollBackCount = [] { return 0; },
       .IsConnected = [self = core::Ref<const UdpGameClient>(this)] { return self && self->IsConnected(); },
       .Tag = "reliableudp"},
      NetMetricsGameRoom::Gameplay, _connectionInfo.Region, _connectionInfo.MatchId);
}

void UdpGameClient::OnReceived(std::span<const uint8_t> bytes) {
  match::GameplayMsg code{};
  try {
    match::ByteReader reader(bytes);
    code = reader.ReadMessageType();
    // A PacketError from the handler is caught below too, and reported with this code. Other
    // exceptions pass on to Update.
    if (const auto handler = _handlers.Find(code)) return (*handler)(reader);
  } catch (const match::PacketError& error) {
    return OnErrorHandler(NetworkingError(static_cast<int32_t>(code), error));
  }
  OnUnregisteredMessageErrorHandler(
      NetworkingError(static_cast<int32_t>(code), "[ReliableUdp] no handler registered for message type"));
}

}  // namespace net
