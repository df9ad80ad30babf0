#include "platform/login/simple_login_providers.h"

namespace platform {

static constexpr const char* NotAvailable = "Not available for the current platform";

// Returns what the authentication service accepts in place of a token from providers that can't sign one.
static std::string PlaceholderToken(const std::string& id) { return "test:" + id; }

UnavailableProvider::UnavailableProvider(ProviderType type, std::shared_ptr<IPlatformLogger> logger,
                                         const std::string& additionalErrorLogMessage)
    : ILoginProvider(type), _logger(std::move(logger)), _errorMessage(NotAvailable) {
  _logger->WithPrefix("[" + ProviderTypes::ToDisplayString(type) + "]");
  if (!additionalErrorLogMessage.empty()) _errorMessage += ": " + additionalErrorLogMessage;
}

bool UnavailableProvider::Refuse() const {
  _logger->LogError(_errorMessage);
  return false;
}

core::Task<ILoginProvider::LoginResult> UnavailableProvider::Login() {
  Refuse();
  co_return std::string(NotAvailable);
}

core::Task<ILoginProvider::LoginResult> NotAvailableProvider::Login() {
  co_return Refuse(std::string("Login not available for the current platform"));
}

DummyProvider::DummyProvider(ProviderStorage storage, AskForEmail askForEmail)
    : ILoginProvider(ProviderType::Dummy),
      _storage(std::move(storage)),
      _askForEmail(std::move(askForEmail)) {
  if (auto player = _storage.Load()) _player = std::move(*player);
}

core::Task<ILoginProvider::LoginResult> DummyProvider::Login() {
  if (IsLogged()) co_return _player;
  if (!_askForEmail) co_return std::string(NotAvailable);
  _isWaiting = true;
  const core::Task<std::optional<std::string>> answer = _askForEmail("Dummy Email");
  co_await answer.Ended();
  _isWaiting = false;
  if (!answer.HasSucceeded() || !answer.Get() || answer.Get()->empty()) co_return std::string("Canceled");
  _player = {*answer.Get(), PlaceholderToken(*answer.Get()), {}};
  _storage.Save(_player);
  co_return _player;
}

bool DummyProvider::Logout() {
  _storage.Delete();
  _player = {};
  return true;
}

core::Task<ILoginProvider::LoginResult> DeviceIdProvider::Login() {
  _player = {_identification->DeviceId(), PlaceholderToken(_identification->DeviceId()), {}};
  co_return _player;
}

bool DeviceIdProvider::Logout() {
  _player = {};
  return true;
}

TestProvider::TestProvider() : ILoginProvider(ProviderType::Facebook) {
  _player = {"100000000000001", PlaceholderToken("100000000000001"), {}};
}

}  // namespace platform
