#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/object.h"

namespace platform {

ENUM(PlatformType, int32_t, Android, Editor, iOS, Linux, Mac, Windows)
std::string ToLowerString(PlatformType type);

struct SystemAndroidInfo {
  int32_t APILevel = 0;
  std::string Brand, Device;
  bool IsGooglePlayServicesAvailable = false;
  std::string AndroidId;
  std::string ToString() const;
};

struct SystemInfo {
  PlatformType Platform = PlatformType::Android;
  std::string Version;
  int32_t TotalMemorySize = 0;  // megabytes
  std::string GPUName;
  std::optional<SystemAndroidInfo> Android;
};

struct RegionInfo {
  std::string CountryCode, LanguageCode, TimeZoneOffset;  // "US", "en", "+00:00"
  std::string ToString() const;
};

// The device and system that the game runs on, as read when it last came to the foreground. Main thread.
class DeviceRecord : public core::Object {
 public:
  SystemInfo System;
  RegionInfo Region;
  std::string Model;

  std::string ToString() const;
};

}  // namespace platform
