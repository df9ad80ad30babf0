#pragma once

#include "platform/api/account_options.h"
#include "platform/api/i_platform_logger.h"
#include "platform/api/identification.h"
#include "platform/login/login_provider.h"

namespace platform {

// Stands in for a provider that this device doesn't have. Refuses everything.
class UnavailableProvider final : public ILoginProvider {
 public:
  UnavailableProvider(ProviderType type, std::shared_ptr<IPlatformLogger> logger,
                      const std::string& additionalErrorLogMessage = {});

  core::Task<LoginResult> Login() override;
  bool Logout() override { return Refuse(); }
  bool IsLogged() const override { return Refuse(); }
  bool IsWaitingLoginResponse() const override { return Refuse(); }
  bool IsEnabled() const override { return false; }
  void SetAssociated(bool) override {}

 private:
  bool Refuse() const;  // always false

  const std::shared_ptr<IPlatformLogger> _logger;
  std::string _errorMessage;
};

// Stands for no provider in particular, and has no name. Refuses everything. New code uses UnavailableProvider.
class NotAvailableProvider final : public ILoginProvider {
 public:
  explicit NotAvailableProvider(std::shared_ptr<IPlatformLogger> logger)
      : ILoginProvider(ProviderType(-1)), _logger(std::move(logger)) {}

  core::Task<LoginResult> Login() override;
  bool Logout() override { return Refuse(false); }
  bool IsLogged() const override { return Refuse(false); }
  bool IsWaitingLoginResponse() const override { return Refuse(false); }
  bool IsEnabled() const override { return false; }
  std::string GetProviderName() const override { return Refuse(std::string()); }
  const std::string& GetUserId() const override { return Refuse<const std::string&>(_player.Id); }
  const std::string& GetUserToken() const override { return Refuse<const std::string&>(_player.Token); }

 private:
  template <class T>
  T Refuse(T nothing) const {
    _logger->LogError("NotAvailableProvider: Not available for the current platform");
    return nothing;
  }

  const std::shared_ptr<IPlatformLogger> _logger;
};

// For development: believes any e-mail address. The login lasts until the logout, over restarts, too.
class DummyProvider final : public ILoginProvider {
 public:
  DummyProvider(ProviderStorage storage, AskForEmail askForEmail);

  core::Task<LoginResult> Login() override;
  bool Logout() override;
  bool IsLogged() const override { return !_player.Id.empty(); }
  bool IsWaitingLoginResponse() const override { return _isWaiting; }
  bool IsEnabled() const override { return _askForEmail != nullptr; }

  // Sets where the login is stored from now on. The player stays logged in.
  void UpdateStorage(ProviderStorage storage) { _storage = std::move(storage); }

 private:
  ProviderStorage _storage;
  const AskForEmail _askForEmail;
  bool _isWaiting = false;
};

// Identifies the player by the device alone.
class DeviceIdProvider final : public ILoginProvider {
 public:
  explicit DeviceIdProvider(std::shared_ptr<const Identification> identification)
      : ILoginProvider(ProviderType::DeviceId), _identification(std::move(identification)) {}

  core::Task<LoginResult> Login() override;
  bool Logout() override;
  bool IsLogged() const override { return !_player.Id.empty(); }

 private:
  const std::shared_ptr<const Identification> _identification;
};

// For tests without any device: always the same player of Facebook.
class TestProvider final : public ILoginProvider {
 public:
  TestProvider();

  core::Task<LoginResult> Login() override { return core::Task<LoginResult>::Completed(_player); }
  bool Logout() override { return true; }
  bool IsLogged() const override { return true; }
};

}  // namespace platform
