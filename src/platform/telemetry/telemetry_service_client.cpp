#include "platform/telemetry/telemetry_service_client.h"

#include "engine/core/environment.h"

namespace platform {

TelemetryServiceClient::TelemetryServiceClient(std::shared_ptr<IPlatformNetworking> networking,
                                               std::shared_ptr<IPlatformLogger> logger)
    : _networking(std::move(networking)),
      _logger(std::move(logger)),
      _url(core::Environment::At("telemetry").Url() + "/v1/metrics") {}

void TelemetryServiceClient::SendFlush(std::string body) {
  NetworkRequest request{.Method = HTTPMethod::Post, .Url = _url};
  request.Body = std::move(body);
  request.Headers = {{"Content-Type", "application/json"}};
  _networking->SendRequest<std::string>(
      std::move(request), [logger = _logger, isFailing = _isFailing](const NetworkResponse& response) {
        const bool wasFailing = std::exchange(*isFailing, response.Error.has_value());
        if (response.Error && !wasFailing)  // once, not for every export while the collector is away
          logger->LogWarning("The collector took no metrics: {0}", {response.Error->Message});
      });
}

}  // namespace platform
