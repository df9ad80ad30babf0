/*
 * Reads charge and status from two small files, independently of each other; whichever can't be
 * read keeps its default from Battery.
 */
#include "engine/device/battery.h"

namespace device {

Battery ReadBattery(const std::filesystem::path& system) {
  const std::filesystem::path folder = system / "class/power_supply/BAT0";
  Battery battery;
  if (float percent = 0; std::ifstream(folder / "capacity") >> percent) {
    // A reading of 57 becomes 0.57.
    battery.level = percent / 100;
    battery.hasLevel = true;
  }
  if (std::string status; std::getline(std::ifstream(folder / "status"), status))
    battery.status = status == "Not charging" ? "NotCharging" : status;
  return battery;
}

}  // namespace device
