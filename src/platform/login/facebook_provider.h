#pragma once

#include "platform/api/account_options.h"
#include "platform/api/tracking_transparency.h"
#include "platform/identity/facebook.h"
#include "platform/login/login_provider.h"

namespace platform {

// Starts the SDK and logs in with it. The SDK keeps the login over restarts.
class FacebookProvider final : public ILoginProvider {
 public:
  FacebookProvider(std::shared_ptr<IPlatformLogger> logger, std::shared_ptr<ITrackingTransparency> tracking,
                   std::shared_ptr<Facebook> facebook, FacebookOptions options);

  core::Task<LoginResult> Login() override;
  bool Logout() override;
  bool IsLogged() const override { return _facebook->Sdk().IsLoggedIn(); }
  bool IsWaitingLoginResponse() const override { return _isWaiting; }
  bool IsEnabled() const override { return _facebook->Sdk().IsAvailable(); }

 private:
  void OnInitialized();
  bool ReuseSdkLogin();  // takes up a login that the SDK still has, if any
  LoginResult Read(const FacebookLoginResult& result);

  const std::shared_ptr<IPlatformLogger> _logger;
  const std::shared_ptr<ITrackingTransparency> _tracking;
  const std::shared_ptr<Facebook> _facebook;
  FacebookOptions _options;
  bool _isWaiting = false;
};

}  // namespace platform
