/*
 * Serves as a base for clients that add behaviour to another one. The two virtual forms of Request
 * are passed on separately, so a derived class that changes requests has to override both. The
 * short form without a timeout needs no override: it calls the form with a timeout, and so reaches
 * the derived version.
 */
#pragma once

#include "net/metagame/i_metagame_client.h"

namespace net {

// Passes all calls on to another client. Derived classes override only what they change.
class MetagameClientDecorator : public IMetagameClient, public core::Object {
 public:
  explicit MetagameClientDecorator(std::shared_ptr<IMetagameClient> client) : _client(std::move(client)) {}

  using IMetagameClient::Request;
  void Request(const std::string& route, const JsonObject& parameters, int32_t timeout,
               SuccessCallback success, FailureCallback failure) override {
    _client->Request(route, parameters, timeout, std::move(success), std::move(failure));
  }
  void Request(const std::string& route, const JsonObject& parameters, SuccessCallback success,
               FailureCallback failure,
               std::shared_ptr<foundation::IStartupLoadingTimeAnalytics> timing) override {
    _client->Request(route, parameters, std::move(success), std::move(failure), std::move(timing));
  }

  std::shared_ptr<IMetagameClientHandler> Handler() const override { return _client->Handler(); }
  // A MetagameClient below names itself in its events, not the decorator.
  // MetagameClientHandlerProxy can be put around the handler to change that.
  void SetHandler(std::shared_ptr<IMetagameClientHandler> handler) override {
    _client->SetHandler(std::move(handler));
  }
  bool IsConnected() const override { return _client->IsConnected(); }
  bool IsInitialized() const override { return _client->IsInitialized(); }
  void Connect() override { _client->Connect(); }
  void Dispose() override { _client->Dispose(); }
  void Reconnect() override { _client->Reconnect(); }
  // Runs in the wrapped client, so its request doesn't pass through a derived class's Request.
  void HealthCheck(std::function<void()> success, FailureCallback failure) override {
    _client->HealthCheck(std::move(success), std::move(failure));
  }
  void Subscribe(const std::string& route, SuccessCallback callback) override {
    _client->Subscribe(route, std::move(callback));
  }
  void Unsubscribe(const std::string& route) override { _client->Unsubscribe(route); }
  void Disconnect() override { _client->Disconnect(); }
  void ForceDisconnect() override { _client->ForceDisconnect(); }
  bool TryDisconnect() override { return _client->TryDisconnect(); }

 protected:
  // Must not be null, since the calls use it unchecked.
  const std::shared_ptr<IMetagameClient> _client;
};

}  // namespace net
