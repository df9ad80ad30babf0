/*
 * Reports connection changes to analytics and subscribers, and reacts to lost connections and to
 * pauses of the game. A lost connection leads straight to Reconnect. A pause stores the time and
 * may disconnect; the return compares the time away with the thresholds and then restarts,
 * disconnects, checks the health or does nothing.
 */
#include "net/metagame/metagame_client_handler.h"

namespace net {

MetagameClientHandler::MetagameClientHandler(std::shared_ptr<ILoadingPresenter> loading,
                                             std::shared_ptr<IMetagameConnectionAnalytics> analytics,
                                             std::function<MetagameConnectionSettings()> configuration,
                                             std::function<void()> restartAction,
                                             std::shared_ptr<const foundation::IClock> clock)
    : _loading(std::move(loading)),
      _analytics(std::move(analytics)),
      _configuration(std::move(configuration)),
      _restartAction(std::move(restartAction)),
      _clock(std::move(clock)) {}

void MetagameClientHandler::OnConnected(IMetagameClient& client) {
  _analytics->ConnectedToMetagame();
  Connected(client);
}

void MetagameClientHandler::OnFailedToConnect(IMetagameClient& client, const NetworkError* error) {
  _analytics->FailedToConnectToMetagame(error);
  FailedToConnect(client, error);
}

void MetagameClientHandler::OnReconnected(IMetagameClient& client) {
  _analytics->ReconnectedToMetagame();
  Reconnected(client);
}

void MetagameClientHandler::OnDisconnected(IMetagameClient& client, const NetworkError* error) {
  Disconnected(client, error);
  _analytics->DisconnectedFromMetagame(error);
  // Comes last, so that subscribers and analytics hear of the loss before a new attempt starts. If
  // the attempts fail, OnFailedToConnect doesn't try again.
  client.Reconnect();
}

void MetagameClientHandler::OnApplicationPause(IMetagameClient& client, bool pause) {
  const MetagameConnectionSettings settings = _configuration();
  if (pause) {
    _backgroundTimestamp = _clock->Now();
    if (_skipPauseDisconnect || settings.PreventBackgroundDisconnect) _skipPauseDisconnectState = true;
    if (!settings.PreventBackgroundDisconnect) client.TryDisconnect();
    return;
  }
  const int64_t elapsed = std::abs(_clock->Now() - _backgroundTimestamp);
  const int32_t healthCheckThreshold =
      settings.MetagameHealthcheckThreshold + (settings.PreventBackgroundDisconnect ? 10 : 0);
  // The flag remembered at the pause counts, even if the settings have changed since, and is
  // cleared so that it covers this return only.
  const bool skipsDisconnection = std::exchange(_skipPauseDisconnectState, false);
  // With the default settings, 70 seconds away call the restart action, 20 lead to a health check
  // and 3 to nothing. If the flag was set at the pause, 70 lead to a health check too.
  if (!skipsDisconnection && elapsed >= settings.MetagameForceDisconnectionThreshold) {
    if (settings.EnableRestartOnForceDisconnect) {
      if (_restartAction) _restartAction();
    } else if (settings.EnableForceDisconnectOnBackground) {
      client.ForceDisconnect();
    } else {
      client.TryDisconnect();
    }
  } else if (elapsed >= healthCheckThreshold) {
    CheckHealth(client);
  }
}

void MetagameClientHandler::CheckHealth(IMetagameClient& client) {
  constexpr const char* kRequester = "background_reload";
  _loading->PresentLoadingView(kRequester);
  // Copies the presenter, so it doesn't depend on this handler being alive when the answer comes.
  const auto dismiss = [loading = _loading] { loading->DismissLoading(kRequester); };
  // The callbacks may use `client`, because they don't outlive it.
  client.HealthCheck(dismiss, [&client, dismiss](const MetagameClientErrorResponse&) {
    client.TryDisconnect();
    dismiss();
  });
}

}  // namespace net
