/*
 * Lists the services that count as core and turns a service into its name. Both work from the
 * enumeration alone and keep no state.
 */
#include "foundation/modules/platform_service.h"

namespace foundation {

std::vector<PlatformService> PlatformServices::GetCoreServices() {
  using enum PlatformService;
  return {AccountManager, CloudSave,     DeviceInfo,    Identification, Logging,
          Networking,     PlayerConsent, PlayerProfile, Telemetry,      TrackingTransparency};
}

std::string_view PlatformServices::ToCanonicalString(PlatformService service) {
  const std::string_view name = core::Name(service);
  // Number 26, which the enumeration skips, has no name and so throws.
  if (name.empty())
    throw core::OutOfRange("Could not find canonical service name for " +
                           std::to_string(static_cast<int>(service)));
  return name;
}

}  // namespace foundation
