#include "platform/accounts/platform_account_manager.h"

#include "platform/http/platform_service_hosts.h"
#include "platform/service_url.h"

namespace platform {

struct CreateAccountResponse {
  PlayerAccount account;
};
struct AuthenticateAccountResponse {
  std::string accountId;
};

}  // namespace platform

FIELDS(platform::CreateAccountResponse, {"account", &R::account})
FIELDS(platform::AuthenticateAccountResponse, {"accountId", &R::accountId})

namespace platform {

static std::shared_ptr<IPlatformLogger> Labelled(std::shared_ptr<IPlatformLogger> logger) {
  logger->WithPrefix("[AccountManager]");
  return logger;
}

PlatformAccountManager::PlatformAccountManager(std::shared_ptr<IPlatformNetworking> networkClient,
                                               std::shared_ptr<const Identification> identification,
                                               std::shared_ptr<const DeviceRecord> deviceInfo,
                                               IPlatformTelemetry& telemetry,
                                               std::shared_ptr<IPlatformLogger> logger,
                                               std::shared_ptr<device::ISecretStore> secrets)
    : _networkClient(std::move(networkClient)),
      _identification(std::move(identification)),
      _deviceInfo(std::move(deviceInfo)),
      _logger(Labelled(std::move(logger))),
      _storage(std::move(secrets), _identification->TenantId(), _logger),
      _observability(telemetry) {}

void PlatformAccountManager::CreateOrAuthenticate(Callback callback) {
  if (IsAuthenticated()) {
    if (callback) callback({_identification->Player, {}});
  } else if (auto account = _storage.Load(_identification->Player.AccountId)) {
    _logger->LogInfo("Player account found. Authenticating account.");
    Authenticate(std::move(*account), std::move(callback)).Forget();
  } else {
    _logger->LogInfo("Player account not found. Creating a new account.");
    Create(_identification->Player.AccountId, std::move(callback)).Forget();
  }
}

NetworkRequest PlatformAccountManager::Request(const std::string& route, json::Value body) const {
  const Identification& game = *_identification;
  const DeviceRecord& device = *_deviceInfo;
  body.Set("tenantId", game.TenantId());
  body.Set("accountData", json::Object({{"fiu", game.DeviceId()},
                                        {"bundleId", game.BundleId},
                                        {"platform", ToLowerString(device.System.Platform)},
                                        {"buildNumber", game.GameBuildNumber},
                                        {"deviceType", device.Model},
                                        {"clientVersion", game.GameVersion},
                                        {"language", device.Region.LanguageCode},
                                        {"osVersion", device.System.Version},
                                        {"region", device.Region.CountryCode}}));
  NetworkRequest request{.Method = HTTPMethod::Post,
                         .Url = ServiceUrl(PlatformServiceHosts().AuthenticationHost) + route};
  request.Body = json::Write(body);
  request.Options = PlatformNetworkingOptions();
  return request;
}

// What went wrong with a request, if anything did.
static std::optional<PlatformAccountError> ErrorOf(const NetworkResponse& response,
                                                   const std::string& accountId) {
  if (response.Error)
    return PlatformAccountError{response.StatusCode,
                                response.Error->Message + " (" + std::to_string(response.StatusCode) + ")"};
  if (response.DeserializationException || accountId.empty())
    return PlatformAccountError{500, "Failed to deserialize server response. Account was not persisted."};
  return std::nullopt;
}

core::Task<> PlatformAccountManager::Create(std::string accountId, Callback callback) {
  _status = platform::AuthenticationStatus::Authenticating;
  NetworkRequest request = Request("/accounts", json::Object({{"id", accountId}}));
  const auto response = co_await _networkClient->SendRequestAsync<CreateAccountResponse>(std::move(request));
  const PlayerAccount account = response.Data.account;
  if (const auto error = ErrorOf(response, account.Id)) {
    Fail(*error, callback);
    _observability.RecordAccountCreationFailed(error->Code, accountId);
    co_return;
  }
  _storage.Save(account);
  Succeed(account, callback);
  _observability.RecordAccountCreated(account.Id);
}

core::Task<> PlatformAccountManager::Authenticate(PlayerAccount account, Callback callback) {
  _status = platform::AuthenticationStatus::Authenticating;
  NetworkRequest request =
      Request("/accounts:authenticate",
              json::Object({{"accountId", account.Id}, {"securityToken", account.SecurityToken}}));
  const auto response =
      co_await _networkClient->SendRequestAsync<AuthenticateAccountResponse>(std::move(request));
  if (const auto error = ErrorOf(response, response.Data.accountId)) {
    Fail(*error, callback);
    _observability.RecordAccountAuthenticationFailed(response.StatusCode, account.Id);
    co_return;
  }
  Succeed(account, callback);
  _observability.RecordAccountAuthenticated(account.Id);
}

void PlatformAccountManager::Succeed(const PlayerAccount& account, const Callback& callback) {
  OnCurrentPlayerAccountUpdated(account);
  _status = platform::AuthenticationStatus::Authenticated;
  if (callback) callback({_identification->Player, {}});
  OnAuthenticated();
}

void PlatformAccountManager::Fail(const PlatformAccountError& error, const Callback& callback) {
  _status = platform::AuthenticationStatus::Unauthenticated;
  _logger->LogWarning("The player's account is not authenticated: {0}", {error.Message});
  if (callback) callback({{}, error});
  OnFailedToAuthenticate(error);
}

}  // namespace platform
