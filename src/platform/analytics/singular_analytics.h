/*
 * Declares a thin layer that names and fills the analytics events about attribution, so that its
 * users needn't check whether there are analytics.
 */
#pragma once

#include "engine/core/json.h"
#include "platform/api/analytics.h"

namespace platform {

// Reports what attribution does as analytics events. No-op if `analytics` is null.
class SingularAnalytics {
 public:
  explicit SingularAnalytics(std::shared_ptr<IAnalytics> analytics) : _analytics(std::move(analytics)) {}

  void SendInitializeEvent() const;
  void SendConfigureFBAnonEvent(const std::string& anonId) const;
  void SendConfigureFirebaseAppInstanceIdEvent(const std::string& appInstanceId) const;
  // Attributes without members are left out of the event.
  void SendSingularEvent(const std::string& eventName, const json::Value& attributes) const;
  void SendCustomRevenueEvent(const std::string& eventName, const std::string& currency, double amount,
                              const json::Value& attributes) const;
  // The type says which step failed, such as "parsing_stored_data".
  void SendAttributionFailedEvent(const std::exception& error, const std::string& type) const;
  // Blank arguments are left out of the event.
  void SendAttributionReceivedEvent(const std::string& campaign, const std::string& source,
                                    const std::string& creative, const std::string& rawData) const;

 private:
  void Send(const std::string& event, const IAnalytics::Parameters& parameters = {}) const;

  // Copies of this object, such as the one in SingularAttribution, share the same analytics.
  const std::shared_ptr<IAnalytics> _analytics;
};

}  // namespace platform
