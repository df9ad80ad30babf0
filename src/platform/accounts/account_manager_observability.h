#pragma once

#include "platform/api/account_errors.h"
#include "platform/api/analytics.h"
#include "platform/api/i_platform_telemetry.h"
#include "platform/api/provider_type.h"

namespace platform {

ENUM(AccountSwitchSource, int32_t, Local, AccountRecovery)

// An account that was linked to a login provider, or recovered through one.
struct AccountChange {
  std::string OldAccountId, NewAccountId;
  ProviderType Provider{};
  bool IsNewAccountCreation = false;         // the account had no provider before
  double SessionLengthInSeconds = 0;         // of the session so far
  bool IsEphemeralAccountIdDiscard = false;  // the old account has no provider to recover it
  bool CanDetermineIfOldAccountIdIsEphemeral = true;
};

// Counts account operations in telemetry, and reports them to analytics once SetAnalytics was called.
class AccountManagerObservability {
 public:
  explicit AccountManagerObservability(IPlatformTelemetry& telemetry);

  void SetAnalytics(std::shared_ptr<IAnalytics> analytics) { _analytics = std::move(analytics); }

  void NotifyAccountChange(const AccountChange& change) const;  // analytics only
  void RecordAccountCreated(const std::string& accountId) const;
  void RecordAccountCreationFailed(int32_t statusCode, const std::string& accountId) const;
  void RecordAccountAuthenticated(const std::string& accountId) const;
  void RecordAccountAuthenticationFailed(int32_t statusCode, const std::string& accountId) const;
  void RecordAccountSwitched(AccountSwitchSource source, const std::string& newAccountId,
                             const std::string& oldAccountId) const;
  void RecordAccountSwitchFailed(int32_t statusCode, AccountSwitchSource source,
                                 const std::string& newAccountId, const std::string& oldAccountId) const;
  void RecordAssociationSuccess(ProviderType provider, const std::string& accountId) const;
  void RecordAssociationFailure(ProviderType provider, const AccountAssociationError& error,
                                const std::string& accountId) const;
  void RecordRecoverySuccess(ProviderType provider, const std::string& oldAccountId,
                             const std::string& newAccountId) const;
  void RecordRecoveryFailure(ProviderType provider, const PlatformAccountError& error,
                             const std::string& accountId) const;

 private:
  enum Outcome : uint8_t {
    Created,
    CreationFailed,
    Authenticated,
    AuthenticationFailed,
    Switched,
    SwitchFailed,
    Associated,
    AssociationFailed,
    Recovered,
    RecoveryFailed,
    OutcomeCount
  };
  struct Names;
  static const Names NamesOf[OutcomeCount];

  void Record(Outcome outcome, const Tags& tags, const IAnalytics::Parameters& parameters) const;

  std::array<std::shared_ptr<ICounter>, OutcomeCount> _counters;  // null if metrics are off
  std::shared_ptr<IAnalytics> _analytics;
};

}  // namespace platform
