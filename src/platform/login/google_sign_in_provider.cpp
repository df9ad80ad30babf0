#include "platform/login/google_sign_in_provider.h"

#include "engine/core/json.h"
#include "foundation/security/jwt_helper.h"

namespace platform {

GoogleSignInProvider::GoogleSignInProvider(std::shared_ptr<IPlatformLogger> logger,
                                           std::shared_ptr<IGoogleSignIn> library)
    : ILoginProvider(ProviderType::SignInWithGoogle),
      _logger(std::move(logger)),
      _library(std::move(library)) {
  _logger->WithPrefix("[GoogleSignIn]");
  try {
    _isEnabled = _library->Initialize();
    if (!_isEnabled) _logger->LogDebug("Google Sign-In native bridge is not available for this platform");
  } catch (const std::exception& error) {
    _logger->LogError("Failed to initialize Google Sign-In native bridge: {0}", {error.what()});
  }
}

// Returns the id that the token contains, because the authentication service knows the player by that one.
static std::string IdOf(const GoogleAccount& account) {
  const bool isJWT = std::ranges::count(account.IdToken, '.') == 2;
  const auto claims = isJWT ? foundation::JWTHelper().DecodePayload(account.IdToken) : std::nullopt;
  const json::Value subject = claims ? (*claims)["sub"] : json::Value();
  return subject.IsText() ? subject.Text() : account.GoogleId;
}

core::Task<ILoginProvider::LoginResult> GoogleSignInProvider::Login() {
  std::string refusal;
  if (!_isEnabled) refusal = "Google Sign-In is not available on this platform";
  if (_isWaiting) refusal = "Login already in progress";
  if (!refusal.empty()) {
    _logger->LogWarning(refusal);
    co_return refusal;
  }
  if (IsLogged() && HasReusableToken()) co_return _player;
  if (IsLogged()) Logout();

  _isWaiting = true;
  co_await _signOut.Ended();
  const auto signIn = _library->SignIn();
  co_await signIn.Ended();
  _isWaiting = false;
  std::string error;
  try {
    if (signIn.Get().Value) {
      const GoogleAccount& account = *signIn.Get().Value;
      _player = {IdOf(account), account.IdToken, {}};
      co_return _player;
    }
    error = *signIn.Get().Error;
  } catch (const std::exception& thrown) {
    error = std::string("Sign-in failed: ") + thrown.what();
  }
  _logger->LogError("Google Sign-In failed: {0}", {error});
  co_return error;
}

bool GoogleSignInProvider::Logout() {
  if (!IsLogged()) {
    _logger->LogWarning(_isEnabled ? "Cannot logout: not signed in"
                                   : "Cannot logout: provider not available");
    return false;
  }
  _signOut = SignOut();
  return true;
}

core::Task<> GoogleSignInProvider::SignOut() {
  const auto signOut = _library->SignOut();
  co_await signOut.Ended();
  std::optional<std::string> error;
  try {
    error = signOut.Get();
  } catch (const std::exception& thrown) {
    error = std::string("Sign-out failed: ") + thrown.what();
  }
  if (error)
    _logger->LogError("Google Sign-In logout failed: {0}", {*error});
  else
    _player = {};
}

}  // namespace platform
