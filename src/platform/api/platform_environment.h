#pragma once

#include "engine/core/enumeration.h"

namespace platform {

// Which of the platform's back ends a program talks to.
ENUM(PlatformEnvironment, int32_t, Sandbox, Internal, Alpha, Development, Staging, Production)

// Returns the name in folders, tenants and addresses. Sandbox is "development", Internal "staging".
std::string_view ToLowercaseString(PlatformEnvironment environment);
std::vector<PlatformEnvironment> AvailableEnvironments();

// What kind of build this is.
struct PlatformEnvironmentEvaluator {
  bool IsDevelopment = false, IsStaging = false, IsAlpha = false, IsProduction = false;
  bool IsRetailBuild = true;

  PlatformEnvironment DetermineEnvironment() const;
};

}  // namespace platform
