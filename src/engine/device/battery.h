#pragma once

namespace device {

struct Battery {
  float level = 1;              // 0 to 1
  std::string status = "Full";  // "Charging", "Discharging", "Full", "Not charging" or "Unknown"
};

// Returns how full the device's battery is. A device without one passes for full. Tests read another `system`.
Battery ReadBattery(const std::filesystem::path& system = "/sys");

}  // namespace device
