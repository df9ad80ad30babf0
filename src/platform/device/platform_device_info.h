#pragma once

#include "engine/core/json.h"
#include "engine/device/information.h"
#include "platform/api/analytics.h"
#include "platform/api/application_events.h"
#include "platform/api/device_record.h"
#include "platform/device/device_files.h"
#include "platform/device/orvane_app.h"

namespace platform {

// The graphics card and the screen, as the renderer knows them.
struct GraphicsInfo {
  std::string deviceName, vendor, version;
  int32_t memorySize = 0;  // megabytes
  int32_t maxTextureSize = 0, maxCubemapSize = 0;
  int32_t screenWidth = 0, screenHeight = 0;
  float screenDpi = 0;
};

// Reads the device at once, and again whenever the program comes to the foreground.
class PlatformDeviceInfo final : public DeviceRecord {
 public:
  using Read = std::function<device::Information()>;
  // Returns those of `packageNames` that are installed on the device.
  using InstalledPackages =
      std::function<std::vector<std::string>(const std::vector<std::string>& packageNames)>;

  PlatformDeviceInfo(ApplicationEvents& applicationEvents, GraphicsInfo graphics = {},
                     Read read = device::Information::Read,
                     InstalledPackages installedPackages = platform::InstalledPackages);

  std::vector<OrvaneApp> FetchInstalledOrvaneApps() const;

  json::Value Settings() const;                       // system and graphics card, for analytics events
  void EnableAnalytics(IAnalytics& analytics) const;  // reports the device now, once

 private:
  void Refresh();

  const GraphicsInfo _graphics;
  const Read _read;
  const InstalledPackages _installedPackages;
  const std::string _androidId = AndroidId();
  int32_t _processors = 1;
};

}  // namespace platform
