#pragma once

namespace json {
class Value;
}
namespace platform {
class PlatformDeviceInfo;
}

namespace analytics {

// The device that the game runs on, as technical events describe it.
class DeviceAnalyticsInfo {
 public:
  explicit DeviceAnalyticsInfo(std::shared_ptr<const platform::PlatformDeviceInfo> device)
      : _device(std::move(device)) {}

  json::Value GetDeviceSettings() const;
  json::Value GetMemoryInfo() const;  // memory figures, mostly in bytes, and the device's settings

 private:
  const std::shared_ptr<const platform::PlatformDeviceInfo> _device;
};

}  // namespace analytics
