#pragma once

#include "analytics/rudara_analytics.h"
#include "liveops/api/wheels.h"
#include "ui/framework/client_services.h"

namespace ui {

// What analytics learn about a wheel. `Wheel` keeps references to SkuPrice and to the wheel passed in.
struct ReportedWheel {
  ReportedWheel(const Services& services, const liveops::WheelMetadata& wheel);

  int64_t CooldownTime = 0;  // seconds to the next free spin
  std::string SkuPrice;
  analytics::Wheel Wheel;
};

// ReportWheel(services, *wheel, &RudaraAnalytics::WheelError, "wheel_server_error");
template <class... Parameters, class... Arguments>
void ReportWheel(const Services& services, const liveops::WheelMetadata& wheel,
                 void (analytics::RudaraAnalytics::*event)(int64_t, const analytics::Wheel&, Parameters...),
                 Arguments&&... more) {
  const ReportedWheel reported(services, wheel);
  (services->Analytics.get()->*event)(reported.CooldownTime, reported.Wheel,
                                      std::forward<Arguments>(more)...);
}

}  // namespace ui
