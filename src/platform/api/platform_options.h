#pragma once

#include "platform/api/platform_environment.h"

namespace platform {

// Which game the platform is built for.
struct OrvanePlatformOptions {
  std::string ProjectId = "dummy-token-id";
  PlatformEnvironment Environment = PlatformEnvironmentEvaluator().DetermineEnvironment();
  bool ShouldSkipAuthentication = false;
};

}  // namespace platform
