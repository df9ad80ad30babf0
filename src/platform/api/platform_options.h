#pragma once

#include "platform/api/platform_environment.h"

namespace platform {

// Which game the platform is built for.
struct OrvanePlatformOptions {
  std::string ProjectId = "dummy-token-id";
  PlatformEnvironment Environment = PlatformEnvironmentEvaluator().DetermineEnvironment();
  bool ShouldSkipAuthentication = false;

  const std::string& GameTokenId() const { return ProjectId; }  // another name for ProjectId
  std::string& GameTokenId() { return ProjectId; }
};

}  // namespace platform
