#include "net/metagame/base_metagame_client.h"

#include "platform/modules/logger.h"

namespace net {

void BaseMetagameClient::RequestRoute(SuccessCallback success, FailureCallback failure,
                                      const std::string& route, const Options& requestOptions,
                                      const JsonObject& parameters) {
  const auto onFailure = [failure = std::move(failure)](const MetagameClientErrorResponse& error) {
    platform::Logger::LogError("msg: {msg}. errorCode: {errorCode}. data: {data}",
                               {error.Msg, error.Code, json::Write(error.Data)});
    if (failure) failure(error);
  };
  queue->Request(route, requestOptions, parameters, std::move(success), onFailure);
}

core::Task<JsonObject> BaseMetagameClient::RequestRouteAsync(const std::string& route, const Options& options,
                                                             const JsonObject& parameters,
                                                             const core::CancelToken& cancellationToken) {
  core::CompletionSource<JsonObject> source;
  source.CancelWith(cancellationToken);
  auto task = source.GetTask();
  queue->Request(
      route, options, parameters, [source](const JsonObject& payload) { source.Complete(payload); },
      [source](const MetagameClientErrorResponse& error) {
        source.Fail(MetagameClientResponseException(error));
      });
  return task;
}

}  // namespace net
