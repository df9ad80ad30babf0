#pragma once

#include "devtools/menu/option.h"

namespace analytics {
class AnalyticsLoadingState;
class DeviceAnalyticsInfo;
}  // namespace analytics

namespace devtools {

// What analytics know of the game and of the device's memory, now.
Page DeviceLog(std::shared_ptr<const analytics::DeviceAnalyticsInfo> device,
               std::shared_ptr<const analytics::AnalyticsLoadingState> loading);

}  // namespace devtools
