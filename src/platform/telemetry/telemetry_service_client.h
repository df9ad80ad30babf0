#pragma once

#include "platform/api/platform_logger.h"
#include "platform/api/platform_networking.h"
#include "platform/telemetry/metric.h"

namespace platform {

// Brings metrics to the collector that the environment names as "telemetry". From any thread.
class TelemetryServiceClient {
 public:
  // The service is whose metrics these are.
  TelemetryServiceClient(std::shared_ptr<IPlatformNetworking> networking,
                         std::shared_ptr<IPlatformLogger> logger, std::string serviceName);

  void SendFlush(const std::vector<wire::Metric>& metrics);  // doesn't wait for the answer

 private:
  const std::shared_ptr<IPlatformNetworking> _networking;
  const std::shared_ptr<IPlatformLogger> _logger;
  const std::string _serviceName, _url;
  const std::shared_ptr<bool> _isFailing = std::make_shared<bool>(false);  // main thread
};

}  // namespace platform
