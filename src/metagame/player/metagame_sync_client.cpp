/*
 * Links the current game account to login providers, finds accounts through them and reports the
 * steps to analytics. Connect logs in if necessary and goes on to Synchronize, which takes one of
 * two ways: SyncAccount if the player cache has no id for the provider yet, otherwise a forced
 * GetAccount that checks whose account the login has. Both ask the provider through LookUp, which
 * turns its answer into a SyncResult. The id in the player cache is the record of a link, and this
 * code writes it only after the back end has found or linked the account.
 */
#include "metagame/player/metagame_sync_client.h"

#include "analytics/rudara_analytics.h"
#include "metagame/player/player.h"
#include "platform/modules/observability_tools_wrapper.h"

namespace metagame {

using Provider = IMetagameSyncProvider;
using Type = MetagameSyncProviderType;

// Analytics gets the text of the type, while log messages use Is.Name, so the two can change
// independently.
static std::string_view NameOf(const Provider& provider) {
  return MetagameSyncProviderTypeExtensions::Text(provider.Is.Type);
}

// The access token is left out: analytics gets only the id, the name and the trophies.
static analytics::RecoveryAccount Facts(const PlayerRecoveryInfo& account) {
  return {account.PublicId, account.Name, account.Trophies};
}

// An empty code, which GetPlayer returns for an unusable number of accounts, doesn't match and so
// never leads to linking.
static bool IsUnknownPlayer(const std::string& code) { return code.find("400") != std::string::npos; }

static void ReportFailure(std::string message) {
  platform::ObservabilityToolsWrapper::LogError(std::move(message), {});
}

MetagameSyncClient::MetagameSyncClient(Provider::Services services, std::shared_ptr<Player> player,
                                       std::shared_ptr<analytics::RudaraAnalytics> analytics)
    : _services(std::move(services)), _player(std::move(player)), _analytics(std::move(analytics)) {
  // Screens list the providers in this order.
  _providers = {core::Make<MetagameSyncGameCenterProvider>(_services),
                core::Make<MetagameSyncGooglePlayProvider>(_services),
                core::Make<MetagameSyncFacebookProvider>(_services),
                core::Make<MetagameSyncAppleIdProvider>(_services),
                core::Make<MetagameSyncGoogleSignInProvider>(_services)};
  // Disabled providers stay in the list without being initialized, so GetProviderByType still
  // finds them.
  for (const auto& provider : _providers)
    if (provider->IsEnabled()) provider->Initialize();
}

// The list doesn't change after the constructor, so the reference stays valid as long as this
// client. The coroutines below rely on that when they keep it across a wait.
Provider& MetagameSyncClient::GetProviderByType(Type type) const {
  for (const auto& provider : _providers)
    if (provider->Is.Type == type) return *provider;
  throw core::OutOfRange("there is no such login provider");
}

// Compares the id at the provider with the stored one: logged in as "A" with "A" stored is synced,
// with "B" stored it isn't. The test for an empty id comes first because no login and no stored id
// would otherwise compare equal.
bool MetagameSyncClient::IsSynced(Type type) const {
  const std::string id = GetProviderByType(type).GetLoggedId();
  return !id.empty() && _services.PlayerCache && _services.PlayerCache->GetSyncProviderId(type) == id;
}

core::Task<SyncLogin> MetagameSyncClient::Login(Type type) {
  Provider& provider = GetProviderByType(type);
  SyncLogin login{.IsLogged = provider.IsLogged()};
  if (!login.IsLogged) {
    // The forced error replaces only a real login attempt. A provider that is already logged in
    // still succeeds.
    if (_services.Configuration->ForceAccountSyncError())
      login.Error = "login_error_forced";
    else
      login = co_await provider.Login();
  }
  // Read after the wait, because the login may have changed the id.
  const std::string id = provider.GetLoggedId();
  if (login.IsLogged) {
    _analytics->AccountProviderLoginSuccess(NameOf(provider), id);
  } else if (!login.IsCancelled) {
    // A cancelled login gets neither an event nor an error report, since the player chose it.
    _analytics->AccountProviderLoginFailed(NameOf(provider), id, provider.Is.CanLogin, provider.IsEnabled(),
                                           login.Error);
    ReportFailure("Failed to login with " + std::string(provider.Is.Name) + ": " + login.Error);
  }
  co_return login;
}

void MetagameSyncClient::Logout(Type type) {
  Provider& provider = GetProviderByType(type);
  // The event goes first, because the id may be gone after the logout.
  _analytics->AccountProviderLogout(NameOf(provider), provider.GetLoggedId());
  provider.Logout();
}

void MetagameSyncClient::Logout() {
  for (const auto& provider : _providers)
    if (provider->IsLogged()) Logout(provider->Is.Type);
}

core::Task<std::string> MetagameSyncClient::GetTokenByProvider(Type type) {
  return GetProviderByType(type).GetAccessToken();
}

// The client keeps only a weak pointer to the turn. There is no unlock call: the turn ends when
// the last copy of the returned pointer is destroyed, also if the caller leaves through an
// exception.
std::shared_ptr<const void> MetagameSyncClient::TryLockAccountChoice() {
  if (!_accountChoice.expired()) return nullptr;
  const auto turn = std::make_shared<const char>();
  _accountChoice = turn;
  return turn;
}

core::Task<SyncResult> MetagameSyncClient::Connect(Type type, bool requestPrize, bool shouldLinkNew) {
  const Provider& provider = GetProviderByType(type);
  if (!provider.IsLogged()) {
    if (!provider.Is.CanLogin) co_return {.Outcome = SyncOutcome::UnableToLogin};
    const SyncLogin login = co_await Login(type);
    // A cancelled login has IsLogged unset too, so this test must come before the next one, or the
    // cancellation would be returned as a failure without a code.
    if (login.IsCancelled) co_return {.Outcome = SyncOutcome::Cancelled};
    if (!login.IsLogged) co_return {.Code = login.Error};
  }
  co_return co_await Synchronize(type, requestPrize, shouldLinkNew);
}

core::Task<SyncResult> MetagameSyncClient::Synchronize(Type type, bool requestPrize, bool shouldLinkNew) {
  // Without a stored id this account isn't known to be linked, so SyncAccount may create the link.
  // With one, a link is only checked and never created.
  if (_services.PlayerCache->GetSyncProviderId(type).empty()) {
    const SyncResult synced = co_await SyncAccount(type, requestPrize, shouldLinkNew);
    // The outcome Linked needs no such step, because Link stores the id itself.
    if (synced.Outcome == SyncOutcome::Found)  // the account was linked on another device
      _services.PlayerCache->SetSyncProviderId(type, GetProviderByType(type).GetLoggedId());
    co_return synced;
  }
  // Without `forced`, GetAccount would answer for a synced account from local data, and the
  // comparison below would compare the player with itself.
  SyncResult result = co_await GetAccount(type, /*forced=*/true);
  if (result.Outcome == SyncOutcome::Found) {
    // If the player is "P1" and the login's account is "P2", Found becomes Conflict, and Accounts
    // still holds "P2" for the caller to offer. Other outcomes pass through unchanged.
    const std::string& owner = result.Accounts.at(0).PublicId;
    if (owner.empty())
      result.Outcome = SyncOutcome::Failed;
    else if (owner != _player->PublicId())
      result.Outcome = SyncOutcome::Conflict;
  }
  co_return result;
}

// The outcome is Found, MultipleAccounts or Failed.
core::Task<SyncResult> MetagameSyncClient::LookUp(Provider& provider, const char* purpose) {
  // GetPlayer gives either a value or an error code. It throws if a look-up by the same provider
  // is still running, and that exception goes on to the caller.
  const auto found = co_await provider.GetPlayer();
  // Taken before the possible logout below, so that the failure event still names the login.
  const std::string id = provider.GetLoggedId();
  if (found.Value) {
    const std::vector<PlayerRecoveryInfo>& accounts = *found.Value;
    if (accounts.size() == 1)
      co_return {.Outcome = SyncOutcome::Found, .Accounts = accounts, .UserName = provider.GetUserName()};
    // There are exactly two accounts here, because GetPlayer turns any number other than one or
    // two into an error.
    _analytics->AccountProviderGetPlayerMultipleAccounts(NameOf(provider), id, Facts(accounts[0]),
                                                         Facts(accounts[1]));
    co_return {.Outcome = SyncOutcome::MultipleAccounts, .Accounts = accounts};
  }
  const std::string& code = *found.Error;
  // Without a purpose the caller is SyncAccount, for which a login without an account is a normal
  // case that leads to linking. So it is returned without an event or an error report.
  if (!purpose && IsUnknownPlayer(code)) co_return {.Code = code};
  // Only an unknown player causes the logout. After another failure the login is kept and can be
  // tried again.
  if (purpose && provider.Is.LogoutOnLookupFailure && IsUnknownPlayer(code)) provider.Logout();
  _analytics->AccountProviderGetPlayerFailed(NameOf(provider), id, code);
  ReportFailure("Failed to " + std::string(purpose ? purpose : "sync account") + " with " + provider.Is.Name +
                ". Error Code: " + code);
  co_return {.Code = code};
}

core::Task<SyncResult> MetagameSyncClient::GetAccount(Type type, bool forced) {
  Provider& provider = GetProviderByType(type);
  if (!provider.IsLogged()) {
    _analytics->AccountProviderGetPlayerFailed(NameOf(provider), "", "ProviderIsNotLoggedIn");
    co_return {.Code = "ProviderIsNotLoggedIn"};
  }
  // A login whose id differs from the stored one is looked up even without `forced`, since it may
  // belong to another account.
  if (forced || !IsSynced(type)) co_return co_await LookUp(provider, "get account");
  // Built from local data with the access token included, so the caller can use it like an account
  // from the back end.
  const PlayerRecoveryInfo account{_player->PublicId(), _player->AccessToken(), _services.PlayerCache->Name(),
                                   _services.PlayerCache->Trophies()};
  _analytics->AccountProviderGetPlayerSuccess(NameOf(provider), provider.GetLoggedId(), Facts(account));
  co_return {.Outcome = SyncOutcome::Found, .Accounts = {account}, .UserName = provider.GetUserName()};
}

core::Task<SyncResult> MetagameSyncClient::SyncAccount(Type type, bool requestPrize, bool shouldLinkNew) {
  Provider& provider = GetProviderByType(type);
  SyncResult result = co_await LookUp(provider, nullptr);
  const std::string id = provider.GetLoggedId();
  if (result.Outcome == SyncOutcome::Found) {
    // Either sign is enough: the stored id matches the login, or the back end names the current
    // player as owner. Otherwise the login belongs to someone else, and the account stays in the
    // result for the player's choice.
    if (IsSynced(type) || result.Accounts[0].PublicId == _player->PublicId()) {
      _analytics->AccountProviderGetPlayerSuccess(NameOf(provider), id, Facts(result.Accounts[0]));
    } else {
      _analytics->AccountProviderGetPlayerConflict(NameOf(provider), id, Facts(result.Accounts[0]));
      result.Outcome = SyncOutcome::Conflict;
    }
  } else if (result.Outcome == SyncOutcome::Failed && IsUnknownPlayer(result.Code)) {
    // Only the unknown-player code leads here. After another error it isn't known whether the
    // login has an account, so nothing is linked.
    if (shouldLinkNew) co_return co_await Link(provider, requestPrize);
    _analytics->AccountProviderNewLinkBlocked(NameOf(provider), id);
    // The login would otherwise stay open without belonging to a game account. The result remains
    // Failed with the look-up's code, from which the caller can tell this case.
    provider.Logout();
  }
  co_return result;
}

core::Task<SyncResult> MetagameSyncClient::Link(Provider& provider, bool requestPrize) {
  const auto linked = co_await provider.SyncPlayer(requestPrize);
  if (linked.Error) {
    ReportFailure("Failed to sync player with " + std::string(provider.Is.Name) +
                  ". Error Code: " + *linked.Error);
    co_return {.Code = *linked.Error};
  }
  const std::string id = provider.GetLoggedId();
  _analytics->AccountProviderNewLink(NameOf(provider), id);
  // From now on IsSynced is true for this login, and Synchronize checks the link instead of
  // creating it.
  _services.PlayerCache->SetSyncProviderId(provider.Is.Type, id);
  co_return {.Outcome = SyncOutcome::Linked, .UserName = provider.GetUserName(), .Reply = *linked.Value};
}

core::Task<SyncResult> MetagameSyncClient::ForceRecoverAccount(Type type) {
  Provider& provider = GetProviderByType(type);
  const auto failed = [this, &provider](std::string_view error) {
    _analytics->AccountProviderLoginFailed(NameOf(provider), provider.GetLoggedId(), provider.Is.CanLogin,
                                           provider.IsLogged(), error);
  };
  if (!provider.IsLogged() && !provider.Is.CanLogin) {
    failed("login_not_allowed");
    co_return {.Outcome = SyncOutcome::UnableToLogin};
  }
  // Calls the provider directly, even if it is logged in already. This class's own Login would
  // skip the provider in that case.
  const SyncLogin login = co_await provider.Login();
  if (login.IsCancelled) co_return {.Outcome = SyncOutcome::Cancelled};
  if (!login.IsLogged) {
    failed(login.Error);
    ReportFailure("Failed to login force recover account with " + std::string(provider.Is.Name));
    co_return {.Code = login.Error};
  }
  SyncResult result = co_await LookUp(provider, "force recover account");
  if (result.Outcome == SyncOutcome::Found) {
    // With two accounts nothing is switched here: the caller lets the player choose and then calls
    // RecoverAccount.
    RecoverAccount(result.Accounts[0]);
    _analytics->AccountProviderGetPlayerSuccess(NameOf(provider), provider.GetLoggedId(),
                                                Facts(result.Accounts[0]));
  }
  co_return result;
}

// Only these four values are passed on. The id at the login provider isn't among them.
void MetagameSyncClient::RecoverAccount(const PlayerRecoveryInfo& account) {
  _player->SaveAfterRecoverAccount(account.AccessToken, account.PublicId, account.Name, account.Trophies);
}

void MetagameSyncClient::ForgetAccount() { _player->ClearAccountAndBackup(); }

}  // namespace metagame
