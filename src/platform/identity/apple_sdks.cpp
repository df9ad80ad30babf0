#include "platform/identity/apple_sdks.h"

#include "platform/identity/device_accounts.h"

namespace platform {

namespace {

class DeviceGameCenter final : public IGameCenter {
 public:
  core::Task<std::optional<std::string>> Authenticate() override {
    const DeviceAccount account = ReadDeviceAccount("GameCenter");
    if (!account.Succeeds()) co_return account.Error();
    std::tie(_userId, _userName) = std::tie(account.Id, account.Name);
    co_return std::nullopt;
  }
  bool IsAuthenticated() const override { return !_userId.empty(); }
  std::string UserId() const override { return _userId; }
  std::string UserName() const override { return _userName; }
  core::Task<std::string> RequestToken() override {
    co_return _userId.empty() ? std::string() : ReadDeviceAccount("GameCenter").Token;
  }

 private:
  std::string _userId, _userName;
};

class DeviceSignInWithApple final : public ISignInWithApple {
 public:
  core::Task<AccountResult<AppleAccount, std::string>> Login() override {
    const DeviceAccount account = ReadDeviceAccount("SignInWithApple");
    if (!account.Succeeds()) co_return account.Error();
    co_return AppleAccount{account.Id, account.Name, account.Token};
  }
  core::Task<AccountResult<AppleCredentialState, std::string>> GetCredentialState(
      std::string userId) override {
    const DeviceAccount account = ReadDeviceAccount("SignInWithApple");
    if (account.Id != userId) co_return AppleCredentialState::NotFound;
    co_return account.Next == "Revoked" ? AppleCredentialState::Revoked : AppleCredentialState::Authorized;
  }
};

}  // namespace

std::shared_ptr<IGameCenter> MakeGameCenter() { return std::make_shared<DeviceGameCenter>(); }
std::shared_ptr<ISignInWithApple> MakeSignInWithApple() { return std::make_shared<DeviceSignInWithApple>(); }

}  // namespace platform
