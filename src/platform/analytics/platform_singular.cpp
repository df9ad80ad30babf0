#include "platform/analytics/platform_singular.h"

namespace platform {

PlatformSingular::PlatformSingular(std::shared_ptr<IPlatformLogger> logger,
                                   std::shared_ptr<IAnalytics> analytics)
    : _logger(std::move(logger)), _analytics(std::move(analytics)) {
  _logger->WithPrefix("[Singular]");
  if (_analytics) _analytics->SendEvent("singular:Initialize");
}

void PlatformSingular::SendEvent(const std::string& name, const IAnalytics::Parameters& attributes) {
  if (!_analytics) return;
  IAnalytics::Parameters parameters{{"name", name}};
  if (attributes.size() > 0) {
    json::Value values = json::Object();
    for (const auto& [key, value] : attributes) values.Set(key, value);
    parameters["args"] = json::Write(values);
  }
  _analytics->SendEvent("singular:Event", parameters);
}

}  // namespace platform
