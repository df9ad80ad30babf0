#pragma once

#include "platform/accounts/account_manager_observability.h"
#include "platform/accounts/account_storage.h"
#include "platform/api/account_options.h"
#include "platform/api/device_record.h"
#include "platform/api/i_platform_networking.h"
#include "platform/api/identification.h"
#include "platform/login/login_controller.h"

namespace platform {

enum class AuthenticationStatus : int32_t { Unauthenticated, Authenticating, Authenticated };

struct PlatformAuthenticationResult {  // exactly one member is set
  std::optional<PlatformPlayer> Player;
  std::optional<PlatformAccountError> Error;
};

// The player's account at the platform's authentication service: created at the first start, authenticated at
// all later ones. If the service doesn't answer, the player goes on playing unauthenticated. Main thread.
//
// Login providers, such as Google, identify the player on any device:
//
//   const auto login = co_await account->LoginWithProvider(ProviderType::SignInWithGoogle);
//   if (login.Error) return Tell(login.Error->Message);  // login.Value: the provider's user id and tokens
//
//   co_await account->AssociateAccountWithProvider(type);  // links the provider to the current account
//   co_await account->RecoverAccountFromProvider(type);    // switches to the account linked to the provider
class PlatformAccountManager final : public core::Object {
 public:
  using Callback = std::function<void(const PlatformAuthenticationResult&)>;  // may be null
  template <class T, class E>
  using Answer = core::Task<AccountResult<T, E>>;

  struct Services {
    std::shared_ptr<IPlatformNetworking> NetworkClient;
    std::shared_ptr<const platform::Identification> Identification;
    std::shared_ptr<const DeviceRecord> DeviceInfo;
    std::shared_ptr<IPlatformLogger> Logger;
    std::shared_ptr<const AccountStorage> Storage;
    LoginController::Providers Providers;
  };
  PlatformAccountManager(Services services, IPlatformTelemetry& telemetry,
                         const PlatformAccountManagerOptions& options = {});

  core::Event<> OnAuthenticated;
  core::Event<const PlatformAccountError&> OnFailedToAuthenticate;
  core::Event<const PlayerAccount&> OnCurrentPlayerAccountUpdated;  // raised before OnAuthenticated

  const std::optional<PlayerAccount>& Account() const { return _account; }  // unset until authenticated once
  platform::AuthenticationStatus AuthenticationStatus() const { return _status; }
  bool IsAuthenticated() const { return _status == platform::AuthenticationStatus::Authenticated; }

  void CreateOrAuthenticate(Callback callback = nullptr);
  void Create(Callback callback = nullptr);
  void Authenticate(Callback callback = nullptr);  // error 400 if this device has no account of the player
  // Like CreateOrAuthenticate, but tries again as long as the service can't be reached.
  void KeepAuthenticating();
  std::vector<std::string> ListStoredAccountsIdentifiers() const {
    return _storage->ListStoredAccountsIdentifiers();
  }
  // Switches to an account of this device. Creates it if none with this id is stored.
  void SwitchToLocalAccount(const std::string& accountId, Callback callback = nullptr);
  void SwitchToRemoteAccount(const std::string& accountId, const std::string& securityToken,
                             Callback callback = nullptr);

  Answer<PlayerInfoFromProvider, PlatformAccountError> LoginWithProvider(ProviderType type);
  Answer<std::monostate, AccountAssociationError> AssociateAccountWithProvider(ProviderType type);
  Answer<std::monostate, AccountDisassociationError> DisassociateAccountFromProvider(ProviderType type);
  Answer<PlatformPlayer, AccountRecoveryError> RecoverAccountFromProvider(ProviderType type);
  Answer<std::vector<ProviderType>, ProviderAssociationLoadError> LoadAssociatedProviders();

  bool LogOut(ProviderType type) { return _loginController.Logout(type); }
  bool IsLogged(ProviderType type) const { return _loginController.IsLogged(type); }
  bool IsAssociated(ProviderType type) const { return _loginController.IsAssociated(type); }
  bool IsProviderEnabled(ProviderType type) const { return _loginController.IsEnabled(type); }
  std::string GetProviderUserId(ProviderType type) const;  // from the last login; empty if there is none

  void EnableAnalytics(std::shared_ptr<IAnalytics> analytics) {
    _observability.SetAnalytics(std::move(analytics));
  }

 private:
  using Done = std::function<void(const AccountResult<PlayerAccount>&)>;

  bool IsChangingAccount() const {
    return _isSwitchingAccount || _status == platform::AuthenticationStatus::Authenticating;
  }
  std::optional<PlayerAccount> LoadCurrentAccount() const;
  core::Task<> Create(std::string accountId, Done done);
  core::Task<> Authenticate(PlayerAccount account, Done done);
  core::Task<> Fetch(std::string accountId, std::string securityToken, Done done);
  void Switch(const std::string& accountId, const std::string& securityToken, Callback callback);
  void FinishSwitch(const PlayerAccount& account, const std::vector<ProviderUserInfo>& providers,
                    AccountSwitchSource source, const std::string& oldAccountId);
  Done Telling(Callback callback) const;

  PlayerAccountData BuildAccountData() const;
  NetworkRequest Request(HTTPMethod method, const std::string& route) const;
  NetworkRequest Post(const std::string& route, json::Value body) const;
  void SetCurrentAccount(const PlayerAccount& account);
  void Succeed(const PlayerAccount& account, const Done& done);
  void Fail(const PlatformAccountError& error, const Done& done);
  core::Task<> TryAgainLater();

  core::Task<> NotifyRecovery(std::string oldAccountId, std::string newAccountId, ProviderType type);
  double SessionLengthInSeconds() const;
  core::Task<> AutoAssociate(ProviderType type, std::function<void(const Result<>&)> completed);

  const std::shared_ptr<IPlatformNetworking> _networkClient;
  const std::shared_ptr<const Identification> _identification;
  const std::shared_ptr<const DeviceRecord> _deviceInfo;
  const std::shared_ptr<IPlatformLogger> _logger;
  const std::shared_ptr<const AccountStorage> _storage;
  LoginController _loginController;
  AccountManagerObservability _observability;
  core::Connection _autoAssociation;
  std::optional<PlayerAccount> _account;
  platform::AuthenticationStatus _status = platform::AuthenticationStatus::Unauthenticated;
  bool _isSwitchingAccount = false;
  bool _keepsAuthenticating = false, _isWaitingToTryAgain = false;
  double _secondsToNextTry = 30;
};

}  // namespace platform
