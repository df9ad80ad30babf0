/*
 * Declares the metagame client that works on a real connection, and the error thrown when handling
 * an answer fails. The client keeps no connection state of its own: IsConnected and its siblings
 * ask the ITarrowClient held by the link, and Connect, Reconnect and Disconnect are calls to the
 * link. Events come back from the link and go to the handler, which does nothing until SetHandler
 * replaces it.
 */
#pragma once

#include "foundation/json/json_processor.h"
#include "net/metagame/framework_link.h"
#include "net/metagame/i_metagame_client.h"

namespace net {

// Wraps whatever went wrong while an answer was handled, the caller's own errors included.
class FailedClientRequestException final : public core::Error {
 public:
  FailedClientRequestException(const std::string& route, const std::exception& inner)
      : Error(GetMessageError(route) + ": " + inner.what()) {}
  static std::string GetMessageError(const std::string& route) {
    return "Failed to process request from route: " + route;
  }
};

// Talks to the metagame through an ITarrowClient.
class MetagameClient final : public IMetagameClient, public core::Object {
 public:
  MetagameClient(std::string host, int32_t port, std::shared_ptr<ITarrowClient> client,
                 std::shared_ptr<const foundation::IJsonProcessor> jsonProcessor, int32_t connectionRetries);
  // Releases the ITarrowClient, after which answers still on their way find no client and call
  // nobody back.
  ~MetagameClient() override { _link->Dispose(); }

  std::shared_ptr<IMetagameClientHandler> Handler() const override { return _handler; }
  // Counts from the next event on; a handler in the middle of an event is kept alive by a copy.
  // With null, events are dropped.
  void SetHandler(std::shared_ptr<IMetagameClientHandler> handler) override { _handler = std::move(handler); }

  using IMetagameClient::Request;
  void Request(const std::string& route, const JsonObject& parameters, int32_t timeout,
               SuccessCallback success, FailureCallback failure) override;
  void Request(
      const std::string& route, const JsonObject& parameters, SuccessCallback success,
      FailureCallback failure,
      std::shared_ptr<foundation::IStartupLoadingTimeAnalytics> startupLoadingTimeAnalytics) override;

  bool IsConnected() const override { return HasState(TarrowClientState::Connected); }
  bool IsConnecting() const { return HasState(TarrowClientState::Connecting); }
  bool IsInitialized() const override { return HasState(TarrowClientState::Inited); }
  void Connect() override;
  void Dispose() override;
  void Reconnect() override;
  void HealthCheck(std::function<void()> success, FailureCallback failure) override;
  void Subscribe(const std::string& route, SuccessCallback callback) override;
  void Unsubscribe(const std::string& route) override;
  void Disconnect() override { _link->Disconnect(); }
  void ForceDisconnect() override;
  bool TryDisconnect() override;

 private:
  using Timing = std::shared_ptr<foundation::IStartupLoadingTimeAnalytics>;
  void RequestInternal(const std::string& route, const JsonObject& parameters, int32_t timeout,
                       SuccessCallback success, FailureCallback failure, Timing timing);
  // False for every state once the link is disposed, so a disposed client is neither connected,
  // connecting nor initialized.
  bool HasState(TarrowClientState state) const {
    return _link->Client() && _link->Client()->State() == state;
  }

  const std::shared_ptr<FrameworkLink> _link;
  const std::shared_ptr<const foundation::IJsonProcessor> _jsonProcessor;
  std::shared_ptr<IMetagameClientHandler> _handler = std::make_shared<NullMetagameClientHandler>();
  // Declared after the link, so these connections are destroyed before it.
  std::vector<core::Connection> _events;
};

}  // namespace net
