/*
 * Logs battery, settings and memory state through Log. The memory events share one helper that
 * merges device figures, the caller's context, and the quality and focus state. When the Device
 * service is absent, an empty object takes the place of its data.
 */
#include "analytics/device_analytics_info.h"
#include "analytics/reporting.h"
#include "engine/core/application.h"
#include "engine/device/battery.h"
#include "foundation/client/quality_wrapper.h"

namespace analytics {

static json::Value Memory(const DeviceAnalyticsInfo* device, const json::Value& context) {
  return Merge({device ? device->GetMemoryInfo() : json::Object(), context,
                json::Object({{"Quality", foundation::QualityWrapper::Level()},
                              {"Background", !core::Application::IsFocused()}})});
}

void RudaraAnalytics::LogDeviceBattery(std::string_view context) {
  Log("BatteryInfo", [&] {
    // A single reading supplies both Level and Status, so they describe the same moment.
    const device::Battery battery = device::ReadBattery();
    return json::Object({{"Context", context},
                         {"Quality", foundation::QualityWrapper::Level()},
                         {"Level", battery.level},
                         {"Status", battery.status}});
  });
}

void RudaraAnalytics::LogDeviceSettings() {
  Log("DeviceSettings",
      [&] { return _services.Device ? _services.Device->GetDeviceSettings() : json::Object(); });
}

void RudaraAnalytics::LogGameplayStartDeviceMemory() {
  // The temporary tour text lives until this call ends, so the view of it must not be kept longer.
  LogDeviceMemory("GameplayStart", std::to_string(_intMemory.Get("tour")));
}

void RudaraAnalytics::LogDeviceMemory(std::string_view context, std::string_view subcontext) {
  Log("MemoryInfo", [&] {
    return Memory(_services.Device.get(), json::Object({{"Context", context}, {"Subcontext", subcontext}}));
  });
}

void RudaraAnalytics::LogDeviceMemoryLow() {
  Log("AndroidMemoryLow", [&] {
    // The fallback -1 marks a missing tour: a stored 0 is sent as 0, while -1 becomes an empty
    // json::Value. IsMatch is true when a matchId is stored.
    const int32_t tour = _intMemory.TryGet("tour", -1);
    return Memory(_services.Device.get(),
                  json::Object({{"IsMatch", _stringMemory.TryGet("matchId", {}).has_value()},
                                {"TourNumber", tour >= 0 ? json::Value(tour) : json::Value()}}));
  });
}

}  // namespace analytics
