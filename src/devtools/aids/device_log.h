#pragma once

#include "devtools/menu/option.h"

namespace analytics {
class AnalyticsLoadingState;
class DeviceAnalyticsInfo;
}  // namespace analytics

namespace devtools {

// A page with what analytics know now about the game and the device's memory.
Page DeviceLog(std::shared_ptr<const analytics::DeviceAnalyticsInfo> device,
               std::shared_ptr<const analytics::AnalyticsLoadingState> loading);

}  // namespace devtools
