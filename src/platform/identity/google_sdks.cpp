#include "platform/identity/google_sdks.h"

#include "engine/core/json.h"
#include "foundation/security/crypto.h"
#include "platform/identity/device_accounts.h"

namespace platform {

namespace {

// Whoever signed in once is signed in again by himself, as long as the file has his account.
class DevicePlayGames final : public IPlayGames {
 public:
  core::Task<PlayGamesSignInStatus> Authenticate() override { return ManuallyAuthenticate(); }
  core::Task<PlayGamesSignInStatus> ManuallyAuthenticate() override {
    const DeviceAccount account = Account();
    if (account.Succeeds()) std::tie(_userId, _userName) = std::tie(account.Id, account.Name);
    if (account.Succeeds()) co_return PlayGamesSignInStatus::Success;
    co_return account.Next == "cancel" ? PlayGamesSignInStatus::Canceled
                                       : PlayGamesSignInStatus::InternalError;
  }
  bool IsAuthenticated() const override { return !_userId.empty(); }
  std::string UserId() const override { return _userId; }
  std::string UserName() const override { return _userName; }
  core::Task<std::string> RequestServerSideAccess(const std::vector<PlayGamesAuthScope>&) override {
    const DeviceAccount account = Account();
    if (account.Id != _userId) co_return std::string();
    co_return json::Write(json::Object({{"token", account.Token},
                                        {"accessToken", account.AccessToken},
                                        {"number", foundation::RandomHex(8)}}));
  }

 private:
  static DeviceAccount Account() { return ReadDeviceAccount("GooglePlayGames"); }

  std::string _userId, _userName;
};

class DeviceGoogleSignIn final : public IGoogleSignIn {
 public:
  bool Initialize() override { return true; }
  core::Task<AccountResult<GoogleAccount, std::string>> SignIn() override {
    const DeviceAccount account = ReadDeviceAccount("SignInWithGoogle");
    _isSignedIn = account.Succeeds();
    if (!_isSignedIn) co_return account.Error();
    co_return GoogleAccount{account.Id, account.Token};
  }
  core::Task<std::optional<std::string>> SignOut() override {
    _isSignedIn = false;
    co_return std::nullopt;
  }
  bool IsSignedIn() const override { return _isSignedIn; }

 private:
  bool _isSignedIn = false;
};

}  // namespace

std::shared_ptr<IPlayGames> MakePlayGames() { return std::make_shared<DevicePlayGames>(); }
std::shared_ptr<IGoogleSignIn> MakeGoogleSignIn() { return std::make_shared<DeviceGoogleSignIn>(); }

}  // namespace platform
