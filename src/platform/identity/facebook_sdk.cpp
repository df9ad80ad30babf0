#include "platform/identity/facebook_sdk.h"

#include "platform/identity/device_accounts.h"

namespace platform {

namespace {

class DeviceFacebookSdk final : public IFacebookSdk {
 public:
  void Init(std::function<void()> onInitComplete, std::function<void(bool)>) override {
    _isInitialized = true;
    onInitComplete();
  }
  bool IsInitialized() const override { return _isInitialized; }
  bool IsAvailable() const override { return !ReadDeviceAccount("Facebook").Id.empty(); }
  std::optional<std::string> AppId() const override { return std::nullopt; }

  void LoginWithTrackingPreference(FacebookLoginTracking, const std::vector<std::string>& permissions,
                                   OnLogin onLogin) override {
    LogInWithReadPermissions(permissions, std::move(onLogin));
  }
  void LogInWithReadPermissions(const std::vector<std::string>& permissions, OnLogin onLogin) override {
    const DeviceAccount account = ReadDeviceAccount("Facebook");
    FacebookLoginResult result;
    if (account.Succeeds()) {
      _profile = FacebookProfile{.UserID = account.Id, .Name = account.Name, .FriendIDs = account.Friends};
      _token = FacebookAccessToken{.TokenString = account.Token,
                                   .ExpirationTime = core::DateTime::Now() + std::chrono::hours(1),
                                   .Permissions = permissions,
                                   .UserId = account.Id};
      result = {.AccessToken = _token, .RawResult = "{}"};
    } else if (account.Next == "cancel") {
      result.Cancelled = true;
    } else {
      result.Error = account.Error();
    }
    if (onLogin) onLogin(result);
  }
  void LogOut() override {
    _token.reset();
    _profile.reset();
  }
  bool IsLoggedIn() const override { return _token.has_value(); }
  std::optional<FacebookAccessToken> CurrentAccessToken() const override { return _token; }
  std::optional<FacebookAuthenticationToken> CurrentAuthenticationToken() const override {
    return std::nullopt;
  }
  std::optional<FacebookProfile> CurrentProfile() const override { return _profile; }

  core::Task<std::optional<std::vector<FacebookPerson>>> LoadFriends() override {
    const DeviceAccount account = ReadDeviceAccount("Facebook");
    if (!_token || !account.Succeeds()) co_return std::nullopt;
    std::vector<FacebookPerson> people{{account.Id, account.Name}};
    for (const std::string& id : account.Friends) people.push_back({id, id, id != account.Id});
    co_return people;
  }

  bool LogsEventsItself() const override { return false; }
  void SetDataProcessingOptions(const std::vector<std::string>&) override {}
  void SetAdvertiserTracking(bool) override {}
  void ActivateApp() override {}
  void LogPurchase(float, const std::string&, const Parameters&) override {}

 private:
  bool _isInitialized = false;
  std::optional<FacebookAccessToken> _token;
  std::optional<FacebookProfile> _profile;
};

}  // namespace

std::shared_ptr<IFacebookSdk> MakeFacebookSdk() { return std::make_shared<DeviceFacebookSdk>(); }

}  // namespace platform
