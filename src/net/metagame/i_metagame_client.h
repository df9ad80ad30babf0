#pragma once

#include "engine/core/event.h"
#include "engine/core/json.h"
#include "foundation/metrics/startup_loading_time_analytics.h"
#include "net/tarrow/tarrow_types.h"

namespace net {

using JsonObject = json::Value;  // an object, or null

// Why a request failed: the server's code and words, with its whole answer.
struct MetagameClientErrorResponse {
  std::string Code, Msg;
  JsonObject Data;

  // True if the connection failed: nobody knows whether the request has arrived.
  bool IsConnectionError() const { return Code.starts_with("TRW-LIB-"); }
  JsonObject Payload() const { return Data["payload"].IsNull() ? json::Object() : Data["payload"]; }
};

using SuccessCallback = std::function<void(const JsonObject& payload)>;
using FailureCallback = std::function<void(const MetagameClientErrorResponse& error)>;

// The connection below a queue of requests. Timeouts are in seconds, -1 for the usual one.
class IRequestChannel {
 public:
  virtual ~IRequestChannel() = default;
  virtual bool IsConnected() const = 0;
  virtual void Request(const std::string& route, const JsonObject& parameters, int32_t timeout,
                       SuccessCallback success, FailureCallback failure) = 0;
  virtual void ForceDisconnect() = 0;  // as if the connection had been lost
};

class IMetagameClientHandler;

// The client's one channel to the metagame: requests, pushes by route and the connection itself. Everything
// happens on the main thread. Callbacks may be null.
class IMetagameClient : public IRequestChannel {
 public:
  virtual std::shared_ptr<IMetagameClientHandler> Handler() const = 0;
  virtual void SetHandler(std::shared_ptr<IMetagameClientHandler> handler) = 0;

  using IRequestChannel::Request;
  virtual void Request(
      const std::string& route, const JsonObject& parameters, SuccessCallback success,
      FailureCallback failure,
      std::shared_ptr<foundation::IStartupLoadingTimeAnalytics> startupLoadingTimeAnalytics) = 0;
  void Request(const std::string& route, const JsonObject& parameters, SuccessCallback success,
               FailureCallback failure) {
    Request(route, parameters, -1, std::move(success), std::move(failure));
  }

  bool IsDisconnected() const { return !IsConnected(); }
  virtual bool IsInitialized() const = 0;
  virtual void Connect() = 0;
  virtual void Dispose() = 0;
  virtual void Reconnect() = 0;
  virtual void HealthCheck(std::function<void()> success, FailureCallback failure) = 0;
  virtual void Subscribe(const std::string& route, SuccessCallback callback) = 0;  // adds a subscriber
  virtual void Unsubscribe(const std::string& route) = 0;                          // removes all subscribers
  virtual void Disconnect() = 0;                                                   // the handler isn't told
  virtual bool TryDisconnect() = 0;  // false when it wasn't connected
};

// Is told about changes of a client's connection. `error` may be null.
class IMetagameClientHandler {
 public:
  virtual ~IMetagameClientHandler() = default;
  core::Event<IMetagameClient&, const NetworkError*> Disconnected;

  virtual void OnConnected(IMetagameClient& client) = 0;
  virtual void OnFailedToConnect(IMetagameClient& client, const NetworkError* error) = 0;
  virtual void OnReconnected(IMetagameClient& client) = 0;
  virtual void OnDisconnected(IMetagameClient& client, const NetworkError* error) = 0;
  virtual void OnKicked(IMetagameClient& client) = 0;
  virtual void OnApplicationPause(IMetagameClient& client, bool pause) = 0;
  virtual void SetSkipPauseDisconnect(bool value) = 0;
};

class NullMetagameClientHandler final : public IMetagameClientHandler {
 public:
  void OnConnected(IMetagameClient&) override {}
  void OnFailedToConnect(IMetagameClient&, const NetworkError*) override {}
  void OnReconnected(IMetagameClient&) override {}
  void OnDisconnected(IMetagameClient&, const NetworkError*) override {}
  void OnKicked(IMetagameClient&) override {}
  void OnApplicationPause(IMetagameClient&, bool) override {}
  void SetSkipPauseDisconnect(bool) override {}
};

// For games without a metagame: never connected, and no callback is ever called.
class NullMetagameClient final : public IMetagameClient {
 public:
  std::shared_ptr<IMetagameClientHandler> Handler() const override { return _handler; }
  void SetHandler(std::shared_ptr<IMetagameClientHandler> handler) override { _handler = std::move(handler); }
  using IMetagameClient::Request;
  void Request(const std::string&, const JsonObject&, int32_t, SuccessCallback, FailureCallback) override {}
  void Request(const std::string&, const JsonObject&, SuccessCallback, FailureCallback,
               std::shared_ptr<foundation::IStartupLoadingTimeAnalytics>) override {}
  bool IsConnected() const override { return false; }
  bool IsInitialized() const override { return false; }
  void Connect() override {}
  void Dispose() override {}
  void Reconnect() override {}
  void HealthCheck(std::function<void()>, FailureCallback) override {}
  void Subscribe(const std::string&, SuccessCallback) override {}
  void Unsubscribe(const std::string&) override {}
  void Disconnect() override {}
  void ForceDisconnect() override {}
  bool TryDisconnect() override { return false; }

 private:
  std::shared_ptr<IMetagameClientHandler> _handler = std::make_shared<NullMetagameClientHandler>();
};

}  // namespace net
