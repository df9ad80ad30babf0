#include "foundation/device/platform_utils.h"

#include "engine/core/log.h"
#include "foundation/device/current_device.h"

namespace foundation {

TargetPlatform PlatformUtils::GetTargetPlatform() {
  const device::Platform platform = CurrentDevice().platform;
  if (platform == device::Platform::Android) return TargetPlatform::Android;
  if (platform == device::Platform::IPhone) return TargetPlatform::iOS;
  logging::Error("{platform} is out of the implementation range.", {core::Name(platform)});
  return TargetPlatform::Undefined;
}

}  // namespace foundation
