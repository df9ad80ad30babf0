#pragma once

#include "foundation/device/current_device.h"

namespace platform {

// Information about the device for game code that doesn't use the platform's services.
struct DeviceInfo {
  static const std::string& Id() { return foundation::CurrentDevice().region; }  // the region, such as "US"
  static const std::string& Locale() { return foundation::CurrentDevice().language; }
  static const std::string& Model() { return foundation::CurrentDevice().model; }
  static const std::string& SystemVersion() { return foundation::CurrentDevice().systemVersion; }
  static int32_t SystemSdkInt() { return foundation::CurrentDevice().apiLevel; }
};

}  // namespace platform
