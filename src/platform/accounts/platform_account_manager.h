#pragma once

#include "platform/accounts/account_manager_observability.h"
#include "platform/accounts/account_storage.h"
#include "platform/api/account_errors.h"
#include "platform/api/device_record.h"
#include "platform/api/identification.h"
#include "platform/api/platform_networking.h"

namespace platform {

enum class AuthenticationStatus : int32_t { Unauthenticated, Authenticating, Authenticated };

struct PlatformAuthenticationResult {  // exactly one of both
  std::optional<PlatformPlayer> Player;
  std::optional<PlatformAccountError> Error;
};

// The player's account at the platform's authentication service: created at the first start, authenticated at
// all later ones. Without an answer he goes on playing unauthenticated. Main thread.
class PlatformAccountManager final : public core::Object {
 public:
  using Callback = std::function<void(const PlatformAuthenticationResult&)>;

  PlatformAccountManager(std::shared_ptr<IPlatformNetworking> networkClient,
                         std::shared_ptr<const Identification> identification,
                         std::shared_ptr<const DeviceRecord> deviceInfo, IPlatformTelemetry& telemetry,
                         std::shared_ptr<IPlatformLogger> logger,
                         std::shared_ptr<device::ISecretStore> secrets);

  core::Event<> OnAuthenticated;
  core::Event<const PlatformAccountError&> OnFailedToAuthenticate;
  core::Event<const PlayerAccount&> OnCurrentPlayerAccountUpdated;  // before OnAuthenticated

  platform::AuthenticationStatus AuthenticationStatus() const { return _status; }
  bool IsAuthenticated() const { return _status == platform::AuthenticationStatus::Authenticated; }

  void CreateOrAuthenticate(Callback callback = nullptr);
  void EnableAnalytics(std::shared_ptr<IAnalytics> analytics) {
    _observability.SetAnalytics(std::move(analytics));
  }

 private:
  core::Task<> Create(std::string accountId, Callback callback);
  core::Task<> Authenticate(PlayerAccount account, Callback callback);
  NetworkRequest Request(const std::string& route, json::Value body) const;
  void Succeed(const PlayerAccount& account, const Callback& callback);
  void Fail(const PlatformAccountError& error, const Callback& callback);

  const std::shared_ptr<IPlatformNetworking> _networkClient;
  const std::shared_ptr<const Identification> _identification;
  const std::shared_ptr<const DeviceRecord> _deviceInfo;
  const std::shared_ptr<IPlatformLogger> _logger;
  const AccountStorage _storage;
  AccountManagerObservability _observability;
  platform::AuthenticationStatus _status = platform::AuthenticationStatus::Unauthenticated;
};

}  // namespace platform
