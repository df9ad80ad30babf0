#pragma once

#include "platform/api/device_record.h"
#include "platform/api/i_platform_networking.h"

namespace platform {

// Checks an answer from the platform's push or report service: anything but a 200 is an error.
Result<> HandleResponse(const NetworkResponse& response);

struct RegisterTokenRequest {
  std::string UserId, Token, Locale, Region, Timezone, BuildNumber, Adid;
};

// Tells the platform's push service how to reach this device.
core::Task<Result<>> RegisterDeviceToken(std::shared_ptr<IPlatformNetworking> networking,
                                         PlatformType platform, std::string tenantId,
                                         RegisterTokenRequest request);

}  // namespace platform
