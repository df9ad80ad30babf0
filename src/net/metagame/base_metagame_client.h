#pragma once

#include "net/metagame/metagame_async_client.h"

namespace net {

// What most feature clients do: send a request through the queue and hand on its outcome.
class BaseMetagameClient {
 public:
  using Options = MetagameClientQueueRequestOptions;

  explicit BaseMetagameClient(std::shared_ptr<IMetagameClientQueue> queue) : queue(std::move(queue)) {}

  void RequestRoute(SuccessCallback success, FailureCallback failure, const std::string& route,
                    const Options& requestOptions, const JsonObject& parameters);
  // Fails with a MetagameClientResponseException. Cancelling ends the wait only, not the request.
  core::Task<JsonObject> RequestRouteAsync(const std::string& route, const Options& options,
                                           const JsonObject& parameters,
                                           const core::CancelToken& cancellationToken);
  core::Task<JsonObject> RequestRouteAsync(const std::string& route, const JsonObject& parameters,
                                           const core::CancelToken& cancellationToken) {
    return RequestRouteAsync(route, Options(), parameters, cancellationToken);
  }

 protected:
  std::shared_ptr<IMetagameClientQueue> queue;
};

// Collects a request's parameters by name; a name's last value holds.
class ParameterBuilder {
 public:
  ParameterBuilder& WithParameter(std::string_view name, json::Value value) {
    _parameters.Set(name, std::move(value));
    return *this;
  }
  ParameterBuilder& WithAccessToken(const std::string& accessToken) {
    return WithParameter("accessToken", accessToken);
  }
  JsonObject Build() const { return _parameters; }

 private:
  JsonObject _parameters = json::Object();
};

}  // namespace net
