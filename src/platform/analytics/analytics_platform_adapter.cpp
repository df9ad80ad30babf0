/*
 * Forwards each event to Firebase and then to the added loggers, over a copy of their list so that
 * one may add or remove some meanwhile, and hands identifiers to Crashlytics alone.
 */
#include "platform/analytics/analytics_platform_adapter.h"

#include "platform/modules/firebase_wrapper.h"

namespace platform {

void AnalyticsPlatformAdapter::SendEvent(const std::string& eventId, const Parameters& parameters,
                                         bool oneTime) {
  json::Value values = json::Object();
  for (const auto& [name, value] : parameters) values.Set(name, value);
  FirebaseWrapper::LogAnalyticsEvent(eventId, std::move(values));
  for (const auto& logger : std::vector(_loggers)) logger->LogEvent(eventId, parameters, oneTime);
}

void AnalyticsPlatformAdapter::SetIdentifier(const std::string& key, const std::string& value) {
  FirebaseWrapper::SetCrashlyticsKeyValue(key, value);
}

void AnalyticsPlatformAdapter::AddLogger(std::shared_ptr<IAnalyticsLogger> logger) {
  _loggers.push_back(std::move(logger));
}

void AnalyticsPlatformAdapter::RemoveLogger(const std::shared_ptr<IAnalyticsLogger>& logger) {
  const auto added = std::ranges::find(_loggers, logger);
  // Unlike AnalyticsLoggers::Remove, this treats an unknown logger as an error, so each call needs
  // an earlier AddLogger of its own.
  if (added == _loggers.end()) throw core::Argument("This logger of analytics was never added.");
  _loggers.erase(added);
}

}  // namespace platform
