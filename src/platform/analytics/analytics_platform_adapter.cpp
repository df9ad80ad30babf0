#include "platform/analytics/analytics_platform_adapter.h"

#include "platform/modules/firebase_wrapper.h"

namespace platform {

void AnalyticsPlatformAdapter::SendEvent(const std::string& eventId, const Parameters& parameters, bool) {
  json::Value values = json::Object();
  for (const auto& [name, value] : parameters) values.Set(name, value);
  FirebaseWrapper::LogAnalyticsEvent(eventId, std::move(values));
}

}  // namespace platform
