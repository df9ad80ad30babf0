#pragma once

#include "platform/api/i_platform_logger.h"
#include "platform/api/i_platform_networking.h"
#include "platform/api/identification.h"
#include "platform/api/player_account.h"
#include "platform/login/login_provider.h"

namespace platform {

struct LinkedProvider;

// An account, and the players at login providers that are linked to it.
struct LinkedAccount {
  PlayerAccount Account;
  std::vector<ProviderUserInfo> Providers;
};

// Logs players in with login providers, and links accounts to them at the authentication service. Main
// thread.
class LoginController final : public core::Object {
 public:
  using Providers = std::map<ProviderType, std::shared_ptr<ILoginProvider>>;
  template <class T = std::monostate>
  using Answer = core::Task<AccountResult<T>>;

  LoginController(std::shared_ptr<IPlatformNetworking> networkClient,
                  std::shared_ptr<const Identification> identification,
                  std::shared_ptr<IPlatformLogger> logger, Providers providers);

  // Reuses an earlier login as long as its token is valid. In that case there is no access token.
  Answer<PlayerInfoFromProvider> Login(ProviderType type);
  bool Logout(ProviderType type);

  const ILoginProvider* Find(ProviderType type) const;  // null when there is none
  bool IsLogged(ProviderType type) const;
  bool IsAssociated(ProviderType type) const;
  bool IsWaitingLoginResponse(ProviderType type) const;
  bool IsEnabled(ProviderType type) const;

  // Returns the account that is linked to the provider's logged in player. Error 404 if there is none.
  Answer<LinkedAccount> GetAccount(ProviderType type);
  // Returns all providers that are linked to the account.
  Answer<std::vector<ProviderType>> AssociateAccount(std::string accountId, ProviderType type);
  Answer<> DisassociateAccount(std::string accountId, ProviderType type);
  Answer<std::vector<ProviderType>> LoadAssociatedProviders(std::string accountId,
                                                            bool shouldUpdateProvidersState);

  // Call when the current account has changed. Logs out of providers that it isn't linked to.
  void UpdateProvidersState(const std::vector<ProviderUserInfo>& associated);
  void UpdateProviderStorage(ProviderStorage dummy);  // where the DummyProvider, if any, stores its login

 private:
  // The provider, or why it can't be used.
  AccountResult<ILoginProvider*> Enabled(ProviderType type) const;
  // Returns what tells the service who is logged in at the provider, or why the provider can't be used.
  AccountResult<NameValues> Credentials(ProviderType type) const;
  // What the message of a network error consists of. The status stands in brackets behind the reason.
  enum class ErrorMessage : uint8_t { ReasonAndStatus, Reason };
  template <class T>
  Answer<T> Ask(NetworkRequest request, ErrorMessage message = ErrorMessage::ReasonAndStatus) const;
  std::vector<ProviderUserInfo> Known(const std::vector<LinkedProvider>& providers) const;

  const std::shared_ptr<IPlatformNetworking> _networkClient;
  const std::shared_ptr<const Identification> _identification;
  const std::shared_ptr<IPlatformLogger> _logger;
  const Providers _providers;
};

}  // namespace platform
