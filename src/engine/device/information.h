#pragma once

#include "engine/core/enumeration.h"

namespace device {

ENUM(Platform, uint8_t, Android, IPhone, LinuxServer)

// What the client says about the machine it runs on. It passes for a phone, because services and rules ask
// for one.
struct Information {
  Platform platform = Platform::Android;
  int32_t apiLevel = 34;
  std::string systemVersion = "14";
  std::string model;                // set with OverrideModel, otherwise the host's name
  std::string language = "en";      // from the user's locale
  std::string region = "US";        // likewise
  std::string timeZone = "+00:00";  // the current offset, with summer time
  int32_t memoryMegabytes = 0;
  int32_t processors = 1;

  static Information Read();
};

}  // namespace device
