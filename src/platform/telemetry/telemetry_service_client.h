#pragma once

#include "platform/api/i_platform_logger.h"
#include "platform/api/i_platform_networking.h"

namespace platform {

// Sends metrics to the collector, whose address the environment lists as "telemetry". Main thread only.
class TelemetryServiceClient {
 public:
  TelemetryServiceClient(std::shared_ptr<IPlatformNetworking> networking,
                         std::shared_ptr<IPlatformLogger> logger);

  // Ends with the collector's answer: a refusal has an Error, and its code as StatusCode.
  core::Task<PlatformNetworkResponse<std::string>> SendFlush(std::string body);

 private:
  const std::shared_ptr<IPlatformNetworking> _networking;
  const std::shared_ptr<IPlatformLogger> _logger;
  const std::string _url;
  const std::shared_ptr<bool> _isFailing = std::make_shared<bool>(false);
};

}  // namespace platform
