#include "platform/accounts/account_manager_observability.h"

namespace platform {

AccountManagerObservability::AccountManagerObservability(IPlatformTelemetry& telemetry) {
  IPlatformMetrics* const metrics = telemetry.Metrics();
  if (!metrics) return;
  const auto counter = [&](const std::string& name, const std::string& description) {
    return metrics->CreateCounter("orvane.platform.sdk.account_manager.authentication." + name,
                                  "Account Manager SDK " + description);
  };
  _created = counter("accounts_created", "created accounts");
  _creationFailures = counter("account_creation_failures", "account creation failures");
  _authenticated = counter("accounts_authenticated", "authenticated accounts");
  _authenticationFailures = counter("account_authentication_failures", "account authentication failures");
}

void AccountManagerObservability::RecordAccountCreated(const std::string& accountId) {
  Record(_created, "CreateAccount", accountId);
}
void AccountManagerObservability::RecordAccountCreationFailed(int32_t statusCode,
                                                              const std::string& accountId) {
  Record(_creationFailures, "FailCreateAccount", accountId, statusCode);
}
void AccountManagerObservability::RecordAccountAuthenticated(const std::string& accountId) {
  Record(_authenticated, "AuthenticateAccount", accountId);
}
void AccountManagerObservability::RecordAccountAuthenticationFailed(int32_t statusCode,
                                                                    const std::string& accountId) {
  Record(_authenticationFailures, "FailAuthenticateAccount", accountId, statusCode);
}

void AccountManagerObservability::Record(const std::shared_ptr<ICounter>& counter, const std::string& event,
                                         const std::string& accountId, std::optional<int32_t> statusCode) {
  Tags tags;
  IAnalytics::Parameters parameters;
  if (statusCode) {
    tags["status_code"] = std::to_string(*statusCode);
    parameters["statusCode"] = std::to_string(*statusCode);
  }
  parameters["accountId"] = accountId;
  if (counter) counter->Add(1, tags);
  if (_analytics) _analytics->SendEvent("account-manager:" + event, parameters);
}

}  // namespace platform
