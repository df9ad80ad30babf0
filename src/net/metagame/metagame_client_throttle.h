#pragma once

#include "net/metagame/i_metagame_client.h"
#include "platform/modules/coroutine_wrapper.h"

namespace net {

// Makes a good connection feel like a bad one, for development. Requests and answers keep their order.
class MetagameClientThrottle final : public IMetagameClient, public core::Object {
 public:
  // In seconds: the least latency, and how much chance may add.
  MetagameClientThrottle(std::shared_ptr<IMetagameClient> client, float latency, float variance,
                         platform::CoroutineWrapper runner)
      : _client(std::move(client)), _latency(latency), _variance(variance), _runner(std::move(runner)) {}

  using IMetagameClient::Request;
  void Request(const std::string& route, const JsonObject& parameters, int32_t timeout,
               SuccessCallback success, FailureCallback failure) override;
  void Request(const std::string& route, const JsonObject& parameters, SuccessCallback success,
               FailureCallback failure, std::shared_ptr<foundation::IStartupLoadingTimeAnalytics>) override {
    Request(route, parameters, -1, std::move(success), std::move(failure));
  }

  std::shared_ptr<IMetagameClientHandler> Handler() const override { return _client->Handler(); }
  void SetHandler(std::shared_ptr<IMetagameClientHandler> handler) override {
    _client->SetHandler(std::move(handler));
  }
  bool IsConnected() const override { return _client->IsConnected(); }
  bool IsInitialized() const override { return _client->IsInitialized(); }
  void Connect() override { _client->Connect(); }
  void Dispose() override { _client->Dispose(); }
  void Reconnect() override { _client->Reconnect(); }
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

 private:
  void Delay(double& lastTimestamp, float gap, std::function<void()> action);

  std::shared_ptr<IMetagameClient> _client;
  float _latency, _variance;
  platform::CoroutineWrapper _runner;
  double _lastDepartureTimestamp = 0, _lastArrivalTimestamp = 0;
};

}  // namespace net
