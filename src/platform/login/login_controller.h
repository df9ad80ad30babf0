#pragma once

#include "platform/api/i_platform_logger.h"
#include "platform/api/i_platform_networking.h"
#include "platform/api/identification.h"
#include "platform/api/player_account.h"
#include "platform/login/login_provider.h"

namespace platform {

struct LinkedProvider;

// An account and the players at login providers who lead to it.
struct LinkedAccount {
  PlayerAccount Account;
  std::vector<ProviderUserInfo> Providers;
};

// Logs players in with login providers, and links accounts to them at the authentication service. Main thread.
class LoginController final : public core::Object {
 public:
  using Providers = std::map<ProviderType, std::shared_ptr<ILoginProvider>>;
  template <class T = std::monostate>
  using Answer = core::Task<AccountResult<T>>;

  LoginController(std::shared_ptr<IPlatformNetworking> networkClient,
                  std::shared_ptr<const Identification> identification,
                  std::shared_ptr<IPlatformLogger> logger, Providers providers);

  // Takes up an earlier login while its token is good. Then there is no access token.
  Answer<PlayerInfoFromProvider> Login(ProviderType type);
  bool Logout(ProviderType type);

  const ILoginProvider* Find(ProviderType type) const;  // null when there is none
  bool IsLogged(ProviderType type) const;
  bool IsAssociated(ProviderType type) const;
  bool IsWaitingLoginResponse(ProviderType type) const;
  bool IsEnabled(ProviderType type) const;

  // Whose account the logged in player of a provider leads to. Error 404: none.
  Answer<LinkedAccount> GetAccount(ProviderType type);
  Answer<std::vector<ProviderType>> AssociateAccount(std::string accountId, ProviderType type);  // all linked
  Answer<> DisassociateAccount(std::string accountId, ProviderType type);
  Answer<std::vector<ProviderType>> LoadAssociatedProviders(std::string accountId,
                                                            bool shouldUpdateProvidersState);

  // Another account is the current one: logs out whom it is not linked to.
  void UpdateProvidersState(const std::vector<ProviderUserInfo>& associated);
  void UpdateProviderStorage(ProviderStorage dummy);

 private:
  // The provider, or why it can't be used.
  AccountResult<ILoginProvider*> Enabled(ProviderType type) const;
  // And what the service wants to know of its logged in player.
  AccountResult<NameValues> Credentials(ProviderType type) const;
  template <class T>
  Answer<T> Ask(NetworkRequest request) const;
  std::vector<ProviderUserInfo> Known(const std::vector<LinkedProvider>& providers) const;

  const std::shared_ptr<IPlatformNetworking> _networkClient;
  const std::shared_ptr<const Identification> _identification;
  const std::shared_ptr<IPlatformLogger> _logger;
  const Providers _providers;
};

}  // namespace platform
