#pragma once

#include "foundation/device/current_device.h"

namespace platform {

// What game code asks about the device outside of the platform's services.
struct DeviceInfo {
  static const std::string& Id() { return foundation::CurrentDevice().region; }  // "US"
  static const std::string& Locale() { return foundation::CurrentDevice().language; }
  static const std::string& Model() { return foundation::CurrentDevice().model; }
  static const std::string& SystemVersion() { return foundation::CurrentDevice().systemVersion; }
  static int32_t SystemSdkInt() { return foundation::CurrentDevice().apiLevel; }
};

}  // namespace platform
