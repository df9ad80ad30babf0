#pragma once

#include "platform/api/platform_logger.h"

namespace platform {

// What every optional service of the platform offers.
class IPlatformService {
 public:
  virtual ~IPlatformService() = default;
  virtual bool IsInitialized() const = 0;

  PlatformLogLevel LogLevel = PlatformLogLevel::Fatal;
};

}  // namespace platform
