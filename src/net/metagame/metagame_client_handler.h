#pragma once

#include "foundation/time/clock.h"
#include "net/metagame/i_metagame_client.h"

namespace net {

// The events that the connection handler reports to analytics.
class IMetagameConnectionAnalytics {
 public:
  virtual ~IMetagameConnectionAnalytics() = default;
  virtual void ConnectedToMetagame() = 0;
  virtual void FailedToConnectToMetagame(const NetworkError* error) = 0;
  virtual void ReconnectedToMetagame() = 0;
  virtual void DisconnectedFromMetagame(const NetworkError* error) = 0;
};

class ILoadingPresenter {
 public:
  virtual ~ILoadingPresenter() = default;
  virtual void PresentLoadingView(const std::string& requesterId) = 0;
  virtual void DismissLoading(const std::string& requesterId, std::function<void()> completion = nullptr) = 0;
};

struct MetagameConnectionSettings {
  int32_t MetagameForceDisconnectionThreshold = 60;  // seconds
  int32_t MetagameHealthcheckThreshold = 5;          // seconds
  bool EnableRestartOnForceDisconnect = true;
  bool EnableForceDisconnectOnBackground = false;
  bool PreventBackgroundDisconnect = false;  // the game sent the player away: to a purchase, a video, a login
};

// Reconnects whenever the connection is lost, and decides whether to keep it while the game is in the
// background.
class MetagameClientHandler final : public IMetagameClientHandler {
 public:
  core::Event<IMetagameClient&> Connected, Reconnected, Kicked;
  core::Event<IMetagameClient&, const NetworkError*> FailedToConnect;

  // `configuration` is called whenever the settings are needed.
  MetagameClientHandler(
      std::shared_ptr<ILoadingPresenter> loading, std::shared_ptr<IMetagameConnectionAnalytics> analytics,
      std::function<MetagameConnectionSettings()> configuration, std::function<void()> restartAction,
      std::shared_ptr<const foundation::IClock> clock = std::make_shared<foundation::SystemClock>());

  void OnConnected(IMetagameClient& client) override;
  void OnFailedToConnect(IMetagameClient& client, const NetworkError* error) override;
  void OnReconnected(IMetagameClient& client) override;
  void OnDisconnected(IMetagameClient& client, const NetworkError* error) override;
  void OnKicked(IMetagameClient& client) override { Kicked(client); }
  void OnApplicationPause(IMetagameClient& client, bool pause) override;
  void SetSkipPauseDisconnect(bool value) override { _skipPauseDisconnect = value; }

 private:
  void CheckHealth(IMetagameClient& client);

  std::shared_ptr<ILoadingPresenter> _loading;
  std::shared_ptr<IMetagameConnectionAnalytics> _analytics;
  std::function<MetagameConnectionSettings()> _configuration;
  std::function<void()> _restartAction;
  std::shared_ptr<const foundation::IClock> _clock;
  bool _skipPauseDisconnect = false, _skipPauseDisconnectState = false;
  static inline int64_t _backgroundTimestamp = 0;  // outlives restarts of the game
};

// Passes a client's events on to a handler, as if they came from the decorator around the client.
class MetagameClientHandlerProxy final : public IMetagameClientHandler {
 public:
  // `proxy` must outlive this object.
  MetagameClientHandlerProxy(std::shared_ptr<IMetagameClientHandler> handler, IMetagameClient& proxy)
      : _handler(std::move(handler)),
        _proxy(proxy),
        _disconnected(_handler->Disconnected.Add(
            [this](IMetagameClient& client, const NetworkError* error) { Disconnected(client, error); })) {}

  void OnConnected(IMetagameClient&) override { _handler->OnConnected(_proxy); }
  void OnFailedToConnect(IMetagameClient&, const NetworkError* error) override {
    _handler->OnFailedToConnect(_proxy, error);
  }
  void OnReconnected(IMetagameClient&) override { _handler->OnReconnected(_proxy); }
  void OnDisconnected(IMetagameClient&, const NetworkError* error) override {
    _handler->OnDisconnected(_proxy, error);
  }
  void OnKicked(IMetagameClient&) override { _handler->OnKicked(_proxy); }
  void OnApplicationPause(IMetagameClient&, bool pause) override {
    _handler->OnApplicationPause(_proxy, pause);
  }
  void SetSkipPauseDisconnect(bool value) override { _handler->SetSkipPauseDisconnect(value); }

 private:
  std::shared_ptr<IMetagameClientHandler> _handler;
  IMetagameClient& _proxy;
  core::Connection _disconnected;
};

}  // namespace net
