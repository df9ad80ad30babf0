#include "platform/accounts/account_manager_observability.h"

namespace platform {

struct AccountManagerObservability::Names {
  const char *counter, *description, *event;
};

const AccountManagerObservability::Names AccountManagerObservability::NamesOf[] = {
    {"authentication.accounts_created", "created accounts", "CreateAccount"},
    {"authentication.account_creation_failures", "account creation failures", "FailCreateAccount"},
    {"authentication.accounts_authenticated", "authenticated accounts", "AuthenticateAccount"},
    {"authentication.account_authentication_failures", "account authentication failures",
     "FailAuthenticateAccount"},
    {"authentication.accounts_switched", "switched accounts", "SwitchAccount"},
    {"authentication.account_switch_failures", "account switch failures", "FailSwitchAccount"},
    {"associated_providers", "associated accounts for each provider", "AssociateProvider"},
    {"provider_association_failures", "account association failures for each provider",
     "FailAssociateProvider"},
    {"accounts_recovered", "recovered accounts for each provider", "RecoverAccount"},
    {"account_recovery_failures", "account recovery failures for each provider", "FailRecoverAccount"}};

AccountManagerObservability::AccountManagerObservability(IPlatformTelemetry& telemetry) {
  if (IPlatformMetrics* const metrics = telemetry.Metrics())
    for (int i = 0; i < OutcomeCount; ++i)
      _counters[i] =
          metrics->CreateCounter(std::string("orvane.platform.sdk.account_manager.") + NamesOf[i].counter,
                                 std::string("Account Manager SDK ") + NamesOf[i].description);
}

void AccountManagerObservability::Record(Outcome outcome, const Tags& tags,
                                         const IAnalytics::Parameters& parameters) const {
  if (_counters[outcome]) _counters[outcome]->Add(1, tags);
  if (_analytics) _analytics->SendEvent(std::string("account-manager:") + NamesOf[outcome].event, parameters);
}

void AccountManagerObservability::NotifyAccountChange(const AccountChange& change) const {
  if (!_analytics) return;
  const auto text = [](bool value) { return value ? "true" : "false"; };
  _analytics->SendEvent(
      "ChangeAccountId",
      {{"oldAccountId", change.OldAccountId},
       {"newAccountId", change.NewAccountId},
       {"associatedLoginProvider", ProviderTypes::ToCanonicalString(change.Provider)},
       {"isNewAccountCreation", text(change.IsNewAccountCreation)},
       {"isEphemeralAccountIdDiscard", text(change.IsEphemeralAccountIdDiscard)},
       {"canDetermineIfOldAccountIdIsEphemeral", text(change.CanDetermineIfOldAccountIdIsEphemeral)},
       {"sessionLengthInSeconds", std::to_string(std::llround(change.SessionLengthInSeconds))}});
}

void AccountManagerObservability::RecordAccountCreated(const std::string& accountId) const {
  Record(Created, {}, {{"accountId", accountId}});
}
void AccountManagerObservability::RecordAccountCreationFailed(int32_t statusCode,
                                                              const std::string& accountId) const {
  const std::string code = std::to_string(statusCode);
  Record(CreationFailed, {{"status_code", code}}, {{"statusCode", code}, {"accountId", accountId}});
}
void AccountManagerObservability::RecordAccountAuthenticated(const std::string& accountId) const {
  Record(Authenticated, {}, {{"accountId", accountId}});
}
void AccountManagerObservability::RecordAccountAuthenticationFailed(int32_t statusCode,
                                                                    const std::string& accountId) const {
  const std::string code = std::to_string(statusCode);
  Record(AuthenticationFailed, {{"status_code", code}}, {{"statusCode", code}, {"accountId", accountId}});
}

void AccountManagerObservability::RecordAccountSwitched(AccountSwitchSource source,
                                                        const std::string& newAccountId,
                                                        const std::string& oldAccountId) const {
  const std::string from(core::Name(source));
  IAnalytics::Parameters parameters{{"source", from}, {"newAccountId", newAccountId}};
  if (!oldAccountId.empty()) parameters["oldAccountId"] = oldAccountId;
  Record(Switched, {{"source", from}}, parameters);
}
void AccountManagerObservability::RecordAccountSwitchFailed(int32_t statusCode, AccountSwitchSource source,
                                                            const std::string& newAccountId,
                                                            const std::string& oldAccountId) const {
  const std::string code = std::to_string(statusCode), from(core::Name(source));
  IAnalytics::Parameters parameters{{"statusCode", code}, {"source", from}};
  if (!oldAccountId.empty()) parameters["oldAccountId"] = oldAccountId;
  if (!newAccountId.empty()) parameters["newAccountId"] = newAccountId;
  Record(SwitchFailed, {{"status_code", code}, {"source", from}}, parameters);
}

void AccountManagerObservability::RecordAssociationSuccess(ProviderType provider,
                                                           const std::string& accountId) const {
  const std::string name = ProviderTypes::ToCanonicalString(provider);
  Record(Associated, {{"provider", name}}, {{"provider", name}, {"accountId", accountId}});
}
void AccountManagerObservability::RecordAssociationFailure(ProviderType provider,
                                                           const AccountAssociationError& error,
                                                           const std::string& accountId) const {
  const std::string name = ProviderTypes::ToCanonicalString(provider),
                    code = std::to_string(AccountErrorTypes::ToStatusCode(error.ErrorType));
  Record(
      AssociationFailed, {{"provider", name}, {"error_code", code}, {"error_message", error.Message}},
      {{"provider", name}, {"errorCode", code}, {"errorMessage", error.Message}, {"accountId", accountId}});
}
void AccountManagerObservability::RecordRecoverySuccess(ProviderType provider,
                                                        const std::string& oldAccountId,
                                                        const std::string& newAccountId) const {
  const std::string name = ProviderTypes::ToCanonicalString(provider);
  Record(Recovered, {{"provider", name}},
         {{"provider", name}, {"oldAccountId", oldAccountId}, {"newAccountId", newAccountId}});
}
void AccountManagerObservability::RecordRecoveryFailure(ProviderType provider,
                                                        const PlatformAccountError& error,
                                                        const std::string& accountId) const {
  const std::string name = ProviderTypes::ToCanonicalString(provider), code = std::to_string(error.Code);
  Record(
      RecoveryFailed, {{"provider", name}, {"error_code", code}, {"error_message", error.Message}},
      {{"provider", name}, {"errorCode", code}, {"errorMessage", error.Message}, {"accountId", accountId}});
}

}  // namespace platform
