#pragma once

#include "net/metagame/metagame_client_decorator.h"
#include "platform/modules/coroutine_wrapper.h"

namespace net {

// Makes a good connection feel like a bad one, for development. Requests and answers keep their order.
class MetagameClientThrottle final : public MetagameClientDecorator {
 public:
  // Each delay is `latency` plus a random part of up to `variance`, in seconds.
  MetagameClientThrottle(std::shared_ptr<IMetagameClient> client, float latency, float variance,
                         platform::CoroutineWrapper runner)
      : MetagameClientDecorator(std::move(client)),
        _latency(latency),
        _variance(variance),
        _runner(std::move(runner)) {}

  using IMetagameClient::Request;
  void Request(const std::string& route, const JsonObject& parameters, int32_t timeout,
               SuccessCallback success, FailureCallback failure) override;
  void Request(const std::string& route, const JsonObject& parameters, SuccessCallback success,
               FailureCallback failure, std::shared_ptr<foundation::IStartupLoadingTimeAnalytics>) override {
    Request(route, parameters, -1, std::move(success), std::move(failure));
  }

 private:
  void Delay(double& lastTimestamp, float gap, std::function<void()> action);

  float _latency, _variance;
  platform::CoroutineWrapper _runner;
  double _lastDepartureTimestamp = 0, _lastArrivalTimestamp = 0;
};

}  // namespace net
