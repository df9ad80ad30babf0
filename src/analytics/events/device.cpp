#include "analytics/reporting.h"

namespace analytics {

void RudaraAnalytics::LogDeviceMemoryLow() {}

void RudaraAnalytics::LogDeviceBattery(std::string_view) {}

void RudaraAnalytics::LogDeviceSettings() {}

void RudaraAnalytics::LogGameplayStartDeviceMemory() {}

void RudaraAnalytics::LogDeviceMemory(std::string_view, std::string_view) {}

}  // namespace analytics
