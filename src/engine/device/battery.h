#pragma once

namespace device {

struct Battery {
  float level = 1;              // 0 to 1
  bool hasLevel = false;        // false if no level could be read
  std::string status = "Full";  // "Charging", "Discharging", "Full", "NotCharging" or "Unknown"
};

// Returns how full the device's battery is. A device without one passes for full. Tests read another `system`.
Battery ReadBattery(const std::filesystem::path& system = "/sys");

}  // namespace device
