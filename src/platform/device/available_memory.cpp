#include "platform/device/available_memory.h"

namespace platform {

int64_t GetAvailableMemoryMB() {
  std::ifstream file("/proc/meminfo");
  std::string name, unit;
  for (int64_t kilobytes = 0; file >> name >> kilobytes; std::getline(file, unit))
    if (name == "MemAvailable:") return kilobytes / 1024;
  return 0;
}

}  // namespace platform
