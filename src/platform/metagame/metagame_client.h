#pragma once

#include "net/metagame/framework_link.h"
#include "net/metagame/i_metagame_client.h"
#include "platform/api/i_platform_logger.h"
#include "platform/api/i_platform_telemetry.h"
#include "platform/api/service_options.h"

namespace platform {

class DeviceRecord;
class Identification;
struct PlayerAccount;

// The platform's own channel to the metagame. Each connection tells the server its device and account.
class MetagameClient final : public net::IRequestChannel, public core::Object {
 public:
  MetagameClient(MetagameClientOptions options, std::shared_ptr<const Identification> identification,
                 std::shared_ptr<const DeviceRecord> device, std::shared_ptr<IPlatformLogger> logger,
                 std::shared_ptr<IHistogram> requestDuration);  // may be null
  ~MetagameClient() override { _link->Dispose(); }

  core::Event<> OnConnected, OnReconnected, OnKicked;
  core::Event<const net::NetworkError*> OnFailedToConnect, OnDisconnected;  // null: closed on purpose

  void Connect(const std::optional<PlayerAccount>& account);
  void Disconnect();  // raises no event
  void ForceDisconnect() override;
  bool IsConnected() const override { return HasState(net::TarrowClientState::Connected); }
  bool IsConnecting() const { return HasState(net::TarrowClientState::Connecting); }

  // Passes on the server's answer unchanged. An error's Data has its metadata.
  void Request(const std::string& route, const json::Value& parameters, int32_t timeout,
               net::SuccessCallback success, net::FailureCallback failure) override;
  void Subscribe(const std::string& route, std::function<void(const json::Value&)> callback);
  void Unsubscribe(const std::string& route);

 private:
  bool HasState(net::TarrowClientState state) const { return _link->Client()->State() == state; }
  void OnLost(const net::NetworkError* error);
  void OnNotConnected(const net::NetworkError* error);

  const MetagameClientOptions _options;
  const std::shared_ptr<const Identification> _identification;
  const std::shared_ptr<const DeviceRecord> _device;
  const std::shared_ptr<IPlatformLogger> _logger;
  const std::shared_ptr<IHistogram> _requestDuration;
  const std::shared_ptr<net::FrameworkLink> _link;
  std::optional<net::NetworkError> _loss;  // set while reconnecting
  std::vector<core::Connection> _events;
};

}  // namespace platform
