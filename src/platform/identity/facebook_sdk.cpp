#include "platform/identity/facebook_sdk.h"

namespace platform {

namespace {

class AbsentFacebookSdk final : public IFacebookSdk {
 public:
  void Init(std::function<void()> onInitComplete, std::function<void(bool)>) override {
    _isInitialized = true;
    onInitComplete();
  }
  bool IsInitialized() const override { return _isInitialized; }
  std::optional<std::string> AppId() const override { return std::nullopt; }

  void LoginWithTrackingPreference(FacebookLoginTracking, const std::vector<std::string>&,
                                   OnLogin onLogin) override {
    Refuse(onLogin);
  }
  void LogInWithReadPermissions(const std::vector<std::string>&, OnLogin onLogin) override {
    Refuse(onLogin);
  }
  void LogOut() override {}
  bool IsLoggedIn() const override { return false; }
  std::optional<FacebookAccessToken> CurrentAccessToken() const override { return std::nullopt; }
  std::optional<FacebookAuthenticationToken> CurrentAuthenticationToken() const override {
    return std::nullopt;
  }
  std::optional<FacebookProfile> CurrentProfile() const override { return std::nullopt; }

  bool LogsEventsItself() const override { return false; }
  void SetDataProcessingOptions(const std::vector<std::string>&) override {}
  void SetAdvertiserTracking(bool) override {}
  void ActivateApp() override {}
  void LogPurchase(float, const std::string&, const Parameters&) override {}

 private:
  static void Refuse(const OnLogin& onLogin) {
    if (onLogin) onLogin({.Error = "Facebook is not available on this device"});
  }

  bool _isInitialized = false;
};

}  // namespace

std::shared_ptr<IFacebookSdk> MakeAbsentFacebookSdk() { return std::make_shared<AbsentFacebookSdk>(); }

}  // namespace platform
