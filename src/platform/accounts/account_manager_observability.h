#pragma once

#include "platform/api/analytics.h"
#include "platform/api/platform_telemetry.h"

namespace platform {

// Counts how accounts are created and authenticated, and tells analytics once there are any.
class AccountManagerObservability {
 public:
  explicit AccountManagerObservability(IPlatformTelemetry& telemetry);

  void SetAnalytics(std::shared_ptr<IAnalytics> analytics) { _analytics = std::move(analytics); }

  void RecordAccountCreated(const std::string& accountId);
  void RecordAccountCreationFailed(int32_t statusCode, const std::string& accountId);
  void RecordAccountAuthenticated(const std::string& accountId);
  void RecordAccountAuthenticationFailed(int32_t statusCode, const std::string& accountId);

 private:
  void Record(const std::shared_ptr<ICounter>& counter, const std::string& event,
              const std::string& accountId, std::optional<int32_t> statusCode = std::nullopt);

  std::shared_ptr<ICounter> _created, _creationFailures, _authenticated, _authenticationFailures;
  std::shared_ptr<IAnalytics> _analytics;
};

}  // namespace platform
