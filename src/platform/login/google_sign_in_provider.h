#pragma once

#include "platform/api/i_platform_logger.h"
#include "platform/identity/google_sdks.h"
#include "platform/login/login_provider.h"

namespace platform {

// Signs in with a Google account. Login reuses an earlier login until its token expires. After that, it signs
// the player out and in again.
class GoogleSignInProvider final : public ILoginProvider {
 public:
  GoogleSignInProvider(std::shared_ptr<IPlatformLogger> logger, std::shared_ptr<IGoogleSignIn> library);

  core::Task<LoginResult> Login() override;
  bool Logout() override;
  bool IsLogged() const override { return _isEnabled && _library->IsSignedIn() && !_player.Id.empty(); }
  bool IsWaitingLoginResponse() const override { return _isWaiting; }
  bool IsEnabled() const override { return _isEnabled; }

 private:
  core::Task<> SignOut();

  const std::shared_ptr<IPlatformLogger> _logger;
  const std::shared_ptr<IGoogleSignIn> _library;
  core::Task<> _signOut = core::Task<>::Completed();
  bool _isEnabled = false, _isWaiting = false;
};

}  // namespace platform
