/*
 * Posts serialized metrics as JSON to an address that is put together once, at construction.
 * Callers may ignore the returned task, since failures are logged here.
 */
#include "platform/telemetry/telemetry_service_client.h"

#include "engine/core/environment.h"

namespace platform {

TelemetryServiceClient::TelemetryServiceClient(std::shared_ptr<IPlatformNetworking> networking,
                                               std::shared_ptr<IPlatformLogger> logger)
    : _networking(std::move(networking)),
      _logger(std::move(logger)),
      _url(core::Environment::At("telemetry").Url() + "/v1/metrics") {}

core::Task<PlatformNetworkResponse<std::string>> TelemetryServiceClient::SendFlush(std::string body) {
  NetworkRequest request{.Method = HTTPMethod::Post, .Url = _url};
  request.Body = std::move(body);
  request.Headers = {{"Content-Type", "application/json"}};
  const auto sending = _networking->SendRequestAsync<std::string>(std::move(request));
  // Holds the logger and the flag by shared ownership, so an answer can arrive after the client is
  // gone.
  sending.Then([logger = _logger, isFailing = _isFailing](const auto& sent) {
    if (sent.IsCancelled()) return;
    const std::optional<NetworkResponseError>& error = sent.Get().Error;
    // Keeps the newest outcome and yields the one before: failure, failure, success, failure warns
    // at the first and the fourth.
    const bool wasFailing = std::exchange(*isFailing, error.has_value());
    if (error && !wasFailing)  // once, not for every export while the collector is away
      logger->LogWarning("The collector took no metrics: {0}", {error->Message});
  });
  return sending;
}

}  // namespace platform
