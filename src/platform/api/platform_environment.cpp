/*
 * Translates environments into names and chooses an environment from build flags.
 */
#include "platform/api/platform_environment.h"

namespace platform {

std::string_view ToLowercaseString(PlatformEnvironment environment) {
  switch (environment) {
    case PlatformEnvironment::Sandbox:
    case PlatformEnvironment::Development: return "development";
    case PlatformEnvironment::Internal:
    case PlatformEnvironment::Staging: return "staging";
    case PlatformEnvironment::Alpha: return "alpha";
    case PlatformEnvironment::Production: return "production";
  }
  // Reached only by a value that is no enumerator, such as a number cast to the enum.
  return "unknown";
}

std::vector<PlatformEnvironment> AvailableEnvironments() {
  using enum PlatformEnvironment;
  // Leaves out Alpha, and also Sandbox and Internal, which share their names with Development and
  // Staging.
  return {Development, Staging, Production};
}

// The first flag that is set wins. IsRetailBuild is true by default, so an untouched evaluator
// gives Production, yet setting IsDevelopment alone still gives Development.
PlatformEnvironment PlatformEnvironmentEvaluator::DetermineEnvironment() const {
  if (IsDevelopment) return PlatformEnvironment::Development;
  if (IsStaging) return PlatformEnvironment::Staging;
  if (IsAlpha) return PlatformEnvironment::Alpha;
  if (IsProduction || IsRetailBuild) return PlatformEnvironment::Production;
  return PlatformEnvironment::Staging;
}

}  // namespace platform
