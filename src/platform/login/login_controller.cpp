#include "platform/login/login_controller.h"

#include "engine/core/fields.h"
#include "engine/core/text.h"
#include "platform/http/answer_failure.h"
#include "platform/http/platform_service_hosts.h"
#include "platform/login/simple_login_providers.h"
#include "platform/service_url.h"

namespace platform {

struct LinkedProvider {
  std::string providerName, providerUserId;
};
struct LinkedAccountResponse {
  PlayerAccount account;
  std::vector<LinkedProvider> providers;
};
struct LinkedProvidersResponse {
  std::vector<LinkedProvider> providers;
};

}  // namespace platform

FIELDS(platform::LinkedProvider, {"providerName", &R::providerName}, {"providerUserId", &R::providerUserId})
FIELDS(platform::LinkedAccountResponse, {"account", &R::account}, {"providers", &R::providers})
FIELDS(platform::LinkedProvidersResponse, {"providers", &R::providers})

namespace platform {

static PlatformAccountError Refusal(std::string message) { return {400, std::move(message)}; }

static std::vector<ProviderType> TypesOf(const std::vector<ProviderUserInfo>& providers) {
  std::vector<ProviderType> types;
  for (const ProviderUserInfo& provider : providers) types.push_back(provider.ProviderType);
  return types;
}

LoginController::LoginController(std::shared_ptr<IPlatformNetworking> networkClient,
                                 std::shared_ptr<const Identification> identification,
                                 std::shared_ptr<IPlatformLogger> logger, Providers providers)
    : _networkClient(std::move(networkClient)),
      _identification(std::move(identification)),
      _logger(std::move(logger)),
      _providers(std::move(providers)) {
  _logger->WithPrefix("[LoginController]");
}

const ILoginProvider* LoginController::Find(ProviderType type) const {
  const auto found = _providers.find(type);
  return found == _providers.end() ? nullptr : found->second.get();
}
bool LoginController::IsLogged(ProviderType type) const {
  const ILoginProvider* const provider = Find(type);
  return provider && provider->IsLogged();
}
bool LoginController::IsAssociated(ProviderType type) const {
  const ILoginProvider* const provider = Find(type);
  return provider && provider->IsAssociated();
}
bool LoginController::IsWaitingLoginResponse(ProviderType type) const {
  const ILoginProvider* const provider = Find(type);
  return provider && provider->IsWaitingLoginResponse();
}
bool LoginController::IsEnabled(ProviderType type) const {
  const ILoginProvider* const provider = Find(type);
  return provider && provider->IsEnabled();
}

AccountResult<ILoginProvider*> LoginController::Enabled(ProviderType type) const {
  const auto found = _providers.find(type);
  if (found == _providers.end()) return Refusal("Unable to retrieve provider. ");
  if (!found->second->IsEnabled())
    return Refusal(ProviderTypes::ToDisplayString(type) + " not available for current platform.");
  return found->second.get();
}

core::Task<AccountResult<PlayerInfoFromProvider>> LoginController::Login(ProviderType type) {
  const AccountResult<ILoginProvider*> provider = Enabled(type);
  if (provider.Error) co_return *provider.Error;
  const ILoginProvider& known = **provider.Value;
  if (known.IsLogged() && known.HasReusableToken())
    co_return PlayerInfoFromProvider{known.GetUserId(), known.GetUserToken(), {}};
  const core::Task<ILoginProvider::LoginResult> login = (*provider.Value)->Login();
  co_await login.Ended();
  const bool hasAnswer = login.HasSucceeded();  // some libraries never give one
  if (!hasAnswer || login.Get().Error)
    co_return Refusal(ProviderTypes::ToDisplayString(type) + ": Failed to log in. " +
                      (hasAnswer ? *login.Get().Error : "There was no answer."));
  co_return *login.Get().Value;
}

bool LoginController::Logout(ProviderType type) {
  const auto found = _providers.find(type);
  if (found == _providers.end()) {
    _logger->LogWarning("Trying to logout from a provider that is not initialized.");
    return false;
  }
  if (!found->second->IsEnabled()) {
    _logger->LogWarning("Cannot logout because provider is not available for the current platform");
    return false;
  }
  return found->second->Logout();
}

AccountResult<NameValues> LoginController::Credentials(ProviderType type) const {
  const AccountResult<ILoginProvider*> found = Enabled(type);
  if (found.Error) return *found.Error;
  const ILoginProvider& provider = **found.Value;
  if (!provider.IsLogged()) return Refusal(ProviderTypes::ToDisplayString(type) + ": User not logged in.");
  NameValues credentials{{"tenantId", _identification->TenantId()},
                         {"providerUserId", provider.GetUserId()},
                         {"providerUserToken", provider.GetUserToken()}};
  if (type == ProviderType::GooglePlayGames) {
    const std::string accessToken = provider.GetUserAccessToken().value_or("");
    if (core::IsBlank(accessToken))
      return Refusal(ProviderTypes::ToDisplayString(type) + ": missing access token");
    credentials.emplace_back("providerUserAccessToken", accessToken);
  }
  return credentials;
}

template <class T>
core::Task<AccountResult<T>> LoginController::Ask(NetworkRequest request, ErrorMessage message) const {
  request.Url = ServiceUrl(PlatformServiceHosts().AuthenticationHost) + request.Url;
  const auto response = co_await _networkClient->SendRequestAsync<T>(std::move(request));
  if (response.Error && message == ErrorMessage::Reason)
    co_return PlatformAccountError{response.StatusCode, response.Error->Message};
  std::string_view missing;
  if constexpr (std::is_same_v<T, LinkedAccountResponse>) missing = AccountIdFault(response.Data.account.Id);
  if (const auto failure = FailureOf(response, missing)) co_return *failure;
  co_return response.Data;
}

static std::string AccountsRoute(ProviderType type) {
  return "/providers/" + ProviderTypes::ToCanonicalString(type) + "/accounts";
}

static NetworkRequest WithBody(HTTPMethod method, std::string route, const NameValues& members) {
  json::Value body = json::Object();
  for (const auto& [name, value] : members) body.Set(name, value);
  return {.Method = method, .Url = std::move(route), .Body = json::Write(body)};
}

core::Task<AccountResult<LinkedAccount>> LoginController::GetAccount(ProviderType type) {
  AccountResult<NameValues> credentials = Credentials(type);
  if (credentials.Error) co_return *credentials.Error;
  NetworkRequest request{.Method = HTTPMethod::Get, .Url = AccountsRoute(type)};
  request.QueryParameters = std::move(*credentials.Value);
  const auto answer = co_await Ask<LinkedAccountResponse>(std::move(request));
  if (answer.Error) co_return *answer.Error;
  co_return LinkedAccount{answer.Value->account, Known(answer.Value->providers)};
}

core::Task<AccountResult<std::vector<ProviderType>>> LoginController::AssociateAccount(std::string accountId,
                                                                                       ProviderType type) {
  AccountResult<NameValues> credentials = Credentials(type);
  if (credentials.Error) co_return *credentials.Error;
  credentials.Value->insert(credentials.Value->begin() + 3, {"accountId", std::move(accountId)});
  NetworkRequest request = WithBody(HTTPMethod::Post, AccountsRoute(type), *credentials.Value);
  const auto answer = co_await Ask<LinkedAccountResponse>(std::move(request));
  if (answer.Error) co_return *answer.Error;
  const std::vector<ProviderUserInfo> providers = Known(answer.Value->providers);
  UpdateProvidersState(providers);
  co_return TypesOf(providers);
}

core::Task<AccountResult<std::monostate>> LoginController::DisassociateAccount(std::string accountId,
                                                                               ProviderType type) {
  const AccountResult<ILoginProvider*> provider = Enabled(type);
  if (provider.Error) co_return *provider.Error;
  NetworkRequest request =
      WithBody(HTTPMethod::Put, AccountsRoute(type),
               {{"tenantId", _identification->TenantId()}, {"accountId", std::move(accountId)}});
  const auto answer = co_await Ask<LinkedAccountResponse>(std::move(request), ErrorMessage::Reason);
  if (answer.Error) co_return *answer.Error;
  (*provider.Value)->SetAssociated(false);
  if (!Logout(type)) _logger->LogWarning("Account was disassociated, but player could not be logged out.");
  co_return std::monostate{};
}

core::Task<AccountResult<std::vector<ProviderType>>> LoginController::LoadAssociatedProviders(
    std::string accountId, bool shouldUpdateProvidersState) {
  NetworkRequest request{.Method = HTTPMethod::Get, .Url = "/accounts/" + accountId + "/providers"};
  request.QueryParameters = {{"tenantId", _identification->TenantId()}};
  const auto answer = co_await Ask<LinkedProvidersResponse>(std::move(request));
  if (answer.Error) co_return *answer.Error;
  const std::vector<ProviderUserInfo> providers = Known(answer.Value->providers);
  if (shouldUpdateProvidersState) UpdateProvidersState(providers);
  co_return TypesOf(providers);
}

// Leaves out providers that this program doesn't know: newer versions may have linked them on another device.
std::vector<ProviderUserInfo> LoginController::Known(const std::vector<LinkedProvider>& providers) const {
  std::vector<ProviderUserInfo> known;
  for (const LinkedProvider& provider : providers)
    if (const auto type = ProviderTypes::From(provider.providerName))
      known.push_back({*type, provider.providerUserId});
    else
      _logger->LogError("Provider \"{0}\" could not be parsed.", {provider.providerName});
  return known;
}

void LoginController::UpdateProvidersState(const std::vector<ProviderUserInfo>& associated) {
  std::map<ProviderType, std::string> users;
  for (const ProviderUserInfo& provider : associated) users[provider.ProviderType] = provider.UserId;
  for (const auto& [type, provider] : _providers) {
    const auto user = users.find(type);
    const bool isAssociated = user != users.end();
    if (!isAssociated && !provider->IsAssociated()) continue;
    if (!isAssociated || (provider->IsLogged() && provider->GetUserId() != user->second)) {
      _logger->LogDebug("Logging out from {0}: who is logged in there has another account",
                        {ProviderTypes::ToDisplayString(type)});
      provider->Logout();
    }
    provider->SetAssociated(isAssociated);
  }
}

void LoginController::UpdateProviderStorage(ProviderStorage dummy) {
  for (const auto& [type, provider] : _providers)
    if (const auto found = std::dynamic_pointer_cast<DummyProvider>(provider))
      return found->UpdateStorage(std::move(dummy));
}

}  // namespace platform
