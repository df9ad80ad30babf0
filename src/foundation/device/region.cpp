#include "foundation/device/region.h"

#include "foundation/device/current_device.h"

namespace foundation {

std::string Region::Id() { return CurrentDevice().region; }
std::string Region::Locale() { return CurrentDevice().language; }
std::string Region::TimeZone() { return CurrentDevice().timeZone; }

}  // namespace foundation
