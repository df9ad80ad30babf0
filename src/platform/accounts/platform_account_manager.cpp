#include "platform/accounts/platform_account_manager.h"

#include "engine/core/delay.h"
#include "engine/core/text.h"
#include "platform/api/player_headers.h"
#include "platform/http/answer_failure.h"
#include "platform/http/platform_service_hosts.h"
#include "platform/service_url.h"

namespace platform {

struct AccountResponse {
  PlayerAccount account;
};
struct AuthenticateAccountResponse {
  std::string accountId;
};

}  // namespace platform

FIELDS(platform::AccountResponse, {"account", &R::account})
FIELDS(platform::AuthenticateAccountResponse, {"accountId", &R::accountId})

namespace platform {

static constexpr const char* ChangeInProgress =
    "Another account switch or authentication is in progress. Retry once it completes.";

static std::shared_ptr<IPlatformLogger> Labelled(std::shared_ptr<IPlatformLogger> logger) {
  logger->WithPrefix("[AccountManager]");
  return logger;
}

PlatformAccountManager::PlatformAccountManager(Services services, IPlatformTelemetry& telemetry,
                                               const PlatformAccountManagerOptions& options)
    : _networkClient(std::move(services.NetworkClient)),
      _identification(std::move(services.Identification)),
      _deviceInfo(std::move(services.DeviceInfo)),
      _logger(Labelled(std::move(services.Logger))),
      _storage(std::move(services.Storage)),
      _loginController(_networkClient, _identification, _logger->Extend(), std::move(services.Providers)),
      _observability(telemetry) {
  const auto& playGames = options.GooglePlayGamesOptions;
  if (playGames && playGames->EnableAutoAssociation)
    _autoAssociation = OnAuthenticated.Add([this, completed = playGames->OnAutoAssociationCompleted] {
      const core::Connection once = std::move(_autoAssociation);
      AutoAssociate(ProviderType::GooglePlayGames, completed).Forget();
    });
}

std::optional<PlayerAccount> PlatformAccountManager::LoadCurrentAccount() const {
  return _storage->Load(_identification->Player.AccountId);
}

PlatformAccountManager::Done PlatformAccountManager::Telling(Callback callback) const {
  return [this, callback = std::move(callback)](const AccountResult<PlayerAccount>& result) {
    if (!callback) return;
    if (result.Error)
      callback({{}, result.Error});
    else
      callback({_identification->Player, {}});
  };
}

void PlatformAccountManager::CreateOrAuthenticate(Callback callback) {
  if (IsAuthenticated()) {
    if (callback) callback({_identification->Player, {}});
  } else if (LoadCurrentAccount()) {
    _logger->LogInfo("Player account found. Authenticating account.");
    Authenticate(std::move(callback));
  } else {
    _logger->LogInfo("Player account not found. Creating a new account.");
    Create(std::move(callback));
  }
}

void PlatformAccountManager::Create(Callback callback) {
  Create(_identification->Player.AccountId, Telling(std::move(callback))).Forget();
}

void PlatformAccountManager::Authenticate(Callback callback) {
  const Done done = Telling(std::move(callback));
  if (auto account = LoadCurrentAccount()) return Authenticate(std::move(*account), done).Forget();
  _observability.RecordAccountAuthenticationFailed(400, "");
  done(PlatformAccountError{400, "Account not found in device, it must be created prior to authentication."});
}

PlayerAccountData PlatformAccountManager::BuildAccountData() const {
  const Identification& game = *_identification;
  const DeviceRecord& device = *_deviceInfo;
  return {.Fiu = game.DeviceId(),
          .BundleId = game.BundleId,
          .Platform = std::string(ToLowerString(device.System.Platform)),
          .BuildNumber = game.GameBuildNumber,
          .DeviceType = device.Model,
          .ClientVersion = game.GameVersion,
          .Language = device.Region.LanguageCode,
          .OsVersion = device.System.Version,
          .Region = device.Region.CountryCode};
}

NetworkRequest PlatformAccountManager::Request(HTTPMethod method, const std::string& route) const {
  NetworkRequest request{.Method = method,
                         .Url = ServiceUrl(PlatformServiceHosts().AuthenticationHost) + route};
  request.Options = PlatformNetworkingOptions();
  return request;
}
NetworkRequest PlatformAccountManager::Post(const std::string& route, json::Value body) const {
  body.Set("tenantId", _identification->TenantId());
  body.Set("accountData", json::From(BuildAccountData()));
  NetworkRequest request = Request(HTTPMethod::Post, route);
  request.Body = json::Write(body);
  return request;
}

// Returns what went wrong with a request, or nullopt if it succeeded.
static std::optional<PlatformAccountError> ErrorOf(
    const NetworkResponse& response, const std::string& accountId,
    const char* unreadable = "Failed to deserialize server response. Account was not persisted.") {
  auto failure = FailureOf(response, AccountIdFault(accountId));
  if (failure && !response.Error) failure = {500, unreadable};
  return failure;
}

core::Task<> PlatformAccountManager::Create(std::string accountId, Done done) {
  _status = platform::AuthenticationStatus::Authenticating;
  std::optional<PlatformAccountError> error;
  PlayerAccount account;
  if (const auto token = _storage->TokenForCreation(accountId)) {
    NetworkRequest request = Post("/accounts", json::Object({{"id", accountId}, {"securityToken", *token}}));
    const auto response = co_await _networkClient->SendRequestAsync<AccountResponse>(std::move(request));
    account = response.Data.account;
    if (account.SecurityToken.empty()) account.SecurityToken = *token;
    error = ErrorOf(response, account.Id);
  } else {
    error = {500, "This device can't keep an account."};
  }
  if (error) {
    Fail(*error, done);
    _observability.RecordAccountCreationFailed(error->Code, accountId);
    co_return;
  }
  Succeed(account, done);
  _observability.RecordAccountCreated(account.Id);
}

core::Task<> PlatformAccountManager::Authenticate(PlayerAccount account, Done done) {
  _status = platform::AuthenticationStatus::Authenticating;
  NetworkRequest request =
      Post("/accounts:authenticate",
           json::Object({{"accountId", account.Id}, {"securityToken", account.SecurityToken}}));
  const auto response =
      co_await _networkClient->SendRequestAsync<AuthenticateAccountResponse>(std::move(request));
  if (const auto error = ErrorOf(response, response.Data.accountId)) {
    Fail(*error, done);
    _observability.RecordAccountAuthenticationFailed(response.StatusCode, account.Id);
    co_return;
  }
  account.AccountData = BuildAccountData();
  Succeed(account, done);
  _observability.RecordAccountAuthenticated(account.Id);
}

core::Task<> PlatformAccountManager::Fetch(std::string accountId, std::string securityToken, Done done) {
  NetworkRequest request = Request(HTTPMethod::Get, "/accounts/" + accountId);
  request.QueryParameters = {{"tenantId", _identification->TenantId()}};
  request.Headers = {{PlayerTokenHeader, securityToken}, {PlayerIdHeader, accountId}};
  request.Options->OverridePlatformHeaders = true;
  const auto response = co_await _networkClient->SendRequestAsync<AccountResponse>(std::move(request));
  PlayerAccount account = response.Data.account;
  if (const auto error = ErrorOf(response, account.Id, "Failed to deserialize server response.")) {
    Fail(*error, done);
    co_return;
  }
  account.SecurityToken = std::move(securityToken);
  Succeed(account, done);
}

void PlatformAccountManager::SetCurrentAccount(const PlayerAccount& account) {
  _account = account;
  OnCurrentPlayerAccountUpdated(account);
}

void PlatformAccountManager::Succeed(const PlayerAccount& account, const Done& done) {
  _storage->Save(account);
  SetCurrentAccount(account);
  _status = platform::AuthenticationStatus::Authenticated;
  done(account);
  OnAuthenticated();
}

void PlatformAccountManager::Fail(const PlatformAccountError& error, const Done& done) {
  _status = platform::AuthenticationStatus::Unauthenticated;
  _logger->LogWarning("The player's account is not authenticated: {0}", {error.Message});
  done(error);
  const bool isServiceAway = error.Code < 400 || error.Code >= 500;
  if (_keepsAuthenticating && isServiceAway && !_isWaitingToTryAgain) TryAgainLater().Forget();
  OnFailedToAuthenticate(error);
}

void PlatformAccountManager::KeepAuthenticating() {
  _keepsAuthenticating = true;
  CreateOrAuthenticate();
}

core::Task<> PlatformAccountManager::TryAgainLater() {
  constexpr double longest = 600;
  _isWaitingToTryAgain = true;
  co_await core::Delay(std::exchange(_secondsToNextTry, std::min(_secondsToNextTry * 2, longest)));
  _isWaitingToTryAgain = false;
  if (!IsChangingAccount()) CreateOrAuthenticate();
}

// ---- Other accounts ----

void PlatformAccountManager::SwitchToLocalAccount(const std::string& accountId, Callback callback) {
  Switch(accountId, {}, std::move(callback));
}

void PlatformAccountManager::SwitchToRemoteAccount(const std::string& accountId,
                                                   const std::string& securityToken, Callback callback) {
  if (!core::IsBlank(securityToken)) return Switch(accountId, securityToken, std::move(callback));
  _observability.RecordAccountSwitchFailed(400, AccountSwitchSource::Local, accountId,
                                           _identification->Player.AccountId);
  Telling(std::move(callback))(PlatformAccountError{
      400,
      "A security token is required to switch to a remote account. Use SwitchToLocalAccount when no token is "
      "available."});
}

void PlatformAccountManager::Switch(const std::string& accountId, const std::string& securityToken,
                                    Callback callback) {
  const std::string oldAccountId = _identification->Player.AccountId;
  const Done tell = Telling(std::move(callback));
  const auto fail = [this, tell, accountId, oldAccountId](const PlatformAccountError& error) {
    _observability.RecordAccountSwitchFailed(error.Code, AccountSwitchSource::Local, accountId, oldAccountId);
    tell(error);
  };
  if (core::IsBlank(accountId)) return fail({400, "Account identifier must not be null or empty."});
  if (IsChangingAccount()) return fail({409, ChangeInProgress});
  auto account = _storage->Load(accountId);
  if (securityToken.empty() && account && accountId == oldAccountId) return tell(*account);

  _logger->LogInfo("Starting switch into account {0}.", {accountId});
  _isSwitchingAccount = true;
  const Done done = [this, tell, fail, oldAccountId,
                     oldStatus = std::exchange(_status, {})](const AccountResult<PlayerAccount>& result) {
    _isSwitchingAccount = false;
    if (result.Error) {
      _status = oldStatus;
      return fail(*result.Error);
    }
    FinishSwitch(*result.Value, {}, AccountSwitchSource::Local, oldAccountId);
    tell(result);
  };
  if (!securityToken.empty())
    Fetch(accountId, securityToken, done).Forget();
  else if (account)
    Authenticate(std::move(*account), done).Forget();
  else
    Create(accountId, done).Forget();
}

void PlatformAccountManager::FinishSwitch(const PlayerAccount& account,
                                          const std::vector<ProviderUserInfo>& providers,
                                          AccountSwitchSource source, const std::string& oldAccountId) {
  _loginController.UpdateProviderStorage(_storage->GetProviderStorage(account.Id, ProviderType::Dummy));
  _loginController.UpdateProvidersState(providers);
  _observability.RecordAccountSwitched(source, account.Id, oldAccountId);
}

// ---- Login providers ----

std::string PlatformAccountManager::GetProviderUserId(ProviderType type) const {
  const ILoginProvider* const provider = _loginController.Find(type);
  return provider ? provider->GetUserId() : std::string();
}

core::Task<AccountResult<PlayerInfoFromProvider>> PlatformAccountManager::LoginWithProvider(
    ProviderType type) {
  return _loginController.Login(type);
}

core::Task<AccountResult<std::monostate, AccountAssociationError>>
PlatformAccountManager::AssociateAccountWithProvider(ProviderType type) {
  const auto account = LoadCurrentAccount();
  const std::string id = account ? account->Id : "";
  const auto fail = [this, type, id](AccountAssociationErrorType reason, const std::string& message,
                                     const std::string& owner = {}) {
    AccountAssociationError error{reason, message, owner};
    _observability.RecordAssociationFailure(type, error, id);
    return error;
  };
  const auto succeed = [this, type, id](bool isNewAccountCreation) {
    _observability.NotifyAccountChange({.OldAccountId = id,
                                        .NewAccountId = id,
                                        .Provider = type,
                                        .IsNewAccountCreation = isNewAccountCreation,
                                        .SessionLengthInSeconds = SessionLengthInSeconds()});
    _observability.RecordAssociationSuccess(type, id);
    return std::monostate{};
  };
  using Reason = AccountAssociationErrorType;
  if (!account)
    co_return fail(
        Reason::InternalError,
        "Player not authenticated with the Authentication Service yet, you must authenticate before "
        "calling this method");

  const auto login = co_await _loginController.Login(type);
  if (login.Error) co_return fail(Reason::LoginWithProviderFailed, login.Error->Message);

  const auto linked = co_await _loginController.GetAccount(type);
  if (linked.Value) {
    if (linked.Value->Account.Id != id)
      co_return fail(
          Reason::ProviderAlreadyAssociatedWithAnotherAccount,
          "This provider already has an account associated with it. Call RecoverAccountFromProvider "
          "or log out from the provider",
          linked.Value->Account.Id);
    _loginController.UpdateProvidersState(linked.Value->Providers);
    co_return succeed(false);
  }
  if (linked.Error->Code != 404) co_return fail(Reason::InternalError, linked.Error->Message);

  const auto association = co_await _loginController.AssociateAccount(id, type);
  if (association.Error) co_return fail(Reason::InternalError, association.Error->Message);
  co_return succeed(association.Value->size() == 1);
}

core::Task<AccountResult<std::monostate, AccountDisassociationError>>
PlatformAccountManager::DisassociateAccountFromProvider(ProviderType type) {
  const auto account = LoadCurrentAccount();
  if (!account)
    co_return AccountDisassociationError{
        {},
        "Player not authenticated, you must authenticate before disassociating an account from a provider"};
  const auto answer = co_await _loginController.DisassociateAccount(account->Id, type);
  if (answer.Error) co_return AccountDisassociationError{{}, answer.Error->Message};
  co_return std::monostate{};
}

core::Task<AccountResult<PlatformPlayer, AccountRecoveryError>>
PlatformAccountManager::RecoverAccountFromProvider(ProviderType type) {
  using Reason = AccountRecoveryErrorType;
  // Works without an account on this device, too, because a device that has lost its account has no other way
  // back.
  const std::string old = _identification->Player.AccountId;
  const auto fail = [this, type, old](Reason reason, const PlatformAccountError& error) {
    _observability.RecordAccountSwitchFailed(error.Code, AccountSwitchSource::AccountRecovery, "", old);
    _observability.RecordRecoveryFailure(type, error, old);
    return AccountRecoveryError{reason, error.Message};
  };
  const auto login = co_await _loginController.Login(type);
  if (login.Error) co_return fail(Reason::LoginWithProviderFailed, *login.Error);

  const auto linked = co_await _loginController.GetAccount(type);
  if (linked.Error) {
    const Reason reason = linked.Error->Code == 404 ? Reason::NoAccountFound : Reason::InternalError;
    co_return fail(reason, {AccountErrorTypes::ToStatusCode(reason), linked.Error->Message});
  }
  if (IsChangingAccount())
    co_return fail(Reason::InternalError,
                   {AccountErrorTypes::ToStatusCode(Reason::InternalError), ChangeInProgress});
  const PlayerAccount& account = linked.Value->Account;
  _storage->Save(account);
  FinishSwitch(account, linked.Value->Providers, AccountSwitchSource::AccountRecovery, old);
  // Comes before the current account changes, because it must still ask in the old account's name.
  NotifyRecovery(old, account.Id, type).Forget();
  SetCurrentAccount(account);
  _observability.RecordRecoverySuccess(type, old, account.Id);
  if (!IsAuthenticated()) CreateOrAuthenticate();
  co_return _identification->Player;
}

core::Task<> PlatformAccountManager::NotifyRecovery(std::string oldAccountId, std::string newAccountId,
                                                    ProviderType type) {
  const auto providers = co_await _loginController.LoadAssociatedProviders(oldAccountId, false);
  if (providers.Error)
    _logger->LogDebug("Could not determine if persisted account was ephemeral. Error: {0}",
                      {providers.Error->Message});
  _observability.NotifyAccountChange({.OldAccountId = oldAccountId,
                                      .NewAccountId = newAccountId,
                                      .Provider = type,
                                      .SessionLengthInSeconds = SessionLengthInSeconds(),
                                      .IsEphemeralAccountIdDiscard = oldAccountId != newAccountId &&
                                                                     providers.Value &&
                                                                     providers.Value->empty(),
                                      .CanDetermineIfOldAccountIdIsEphemeral = providers.Value.has_value()});
}

double PlatformAccountManager::SessionLengthInSeconds() const {
  const core::TimeSpan length = core::DateTime::Now() - _identification->CurrentSessionStartDate;
  return std::chrono::duration<double>(length).count();
}

core::Task<AccountResult<std::vector<ProviderType>, ProviderAssociationLoadError>>
PlatformAccountManager::LoadAssociatedProviders() {
  const auto account = LoadCurrentAccount();
  if (!account)
    co_return ProviderAssociationLoadError{
        "Player not Authenticated with the authentication service yet, you must authenticate before calling "
        "this "
        "method"};
  const auto providers = co_await _loginController.LoadAssociatedProviders(account->Id, true);
  if (providers.Error)
    co_return ProviderAssociationLoadError{
        "Failed to load associated providers. Error=" + providers.Error->Message + " (" +
        std::to_string(providers.Error->Code) + ")"};
  co_return *providers.Value;
}

core::Task<> PlatformAccountManager::AutoAssociate(ProviderType type,
                                                   std::function<void(const Result<>&)> completed) {
  const auto complete = [this, completed = std::move(completed)](const Result<>& result) {
    result.IfError([this](const ExceptionPtr& error) { _logger->LogDebug(error->what()); });
    if (completed) completed(result);
  };
  if (!IsProviderEnabled(type)) {
    const std::string reason = "Google Play Games provider is not enabled";
    co_return complete(Result<>::Error(AutoAssociationException(reason, PlatformAccountError{400, reason})));
  }
  if (!IsLogged(type)) {
    const auto login = co_await _loginController.Login(type);
    if (login.Error)
      co_return complete(Result<>::Error(
          AutoAssociationException("Google Play Games auto association failed", *login.Error)));
  }
  if (!IsAssociated(type)) {
    const auto association = co_await AssociateAccountWithProvider(type);
    if (association.Error)
      co_return complete(Result<>::Error(AutoAssociationException(
          "Failed to associate account with Google Play Games", *association.Error)));
  }
  complete(Result<>::Success());
}

}  // namespace platform
