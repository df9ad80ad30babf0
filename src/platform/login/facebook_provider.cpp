#include "platform/login/facebook_provider.h"

#include "engine/core/text.h"

namespace platform {

FacebookProvider::FacebookProvider(std::shared_ptr<IPlatformLogger> logger,
                                   std::shared_ptr<ITrackingTransparency> tracking,
                                   std::shared_ptr<Facebook> facebook, FacebookOptions options)
    : ILoginProvider(ProviderType::Facebook),
      _logger(std::move(logger)),
      _tracking(std::move(tracking)),
      _facebook(std::move(facebook)),
      _options(std::move(options)) {
  _logger->WithPrefix("[Facebook]");
  auto& permissions = _options.LoginPermissions;
  if (permissions.empty()) permissions = {"public_profile", "email", "user_friends"};
  if (!std::ranges::count(permissions, "public_profile")) permissions.push_back("public_profile");
  _facebook->Init([self = core::Ref<FacebookProvider>(this)] {
    if (self) self->OnInitialized();
  });
}

void FacebookProvider::OnInitialized() {
  IFacebookSdk& sdk = _facebook->Sdk();
  sdk.ActivateApp();
  ReuseSdkLogin();
  _tracking->OnStatusResolved([facebook = core::Ref<Facebook>(_facebook.get())](auto status) {
    if (facebook && facebook->Sdk().IsInitialized())
      facebook->Sdk().SetAdvertiserTracking(status == TrackingTransparencyStatus::Granted);
  });
  if (_options.InitializationHandler) _options.InitializationHandler();
}

bool FacebookProvider::ReuseSdkLogin() {
  const auto token = _facebook->Sdk().CurrentAccessToken();
  if (!token || !IsLogged()) return false;
  _player = {token->UserId, token->TokenString, {}};
  return true;
}

core::Task<ILoginProvider::LoginResult> FacebookProvider::Login() {
  if (ReuseSdkLogin()) co_return _player;
  _isWaiting = true;
  core::CompletionSource<FacebookLoginResult> source;
  const core::Task<FacebookLoginResult> answer = source.GetTask();
  _facebook->Sdk().LogInWithReadPermissions(
      _options.LoginPermissions,
      [source = std::move(source)](const FacebookLoginResult& result) { source.Complete(result); });
  co_await answer.Ended();
  _isWaiting = false;
  if (!answer.HasSucceeded()) co_return std::string("ILoginResult was null");
  co_return Read(answer.Get());
}

ILoginProvider::LoginResult FacebookProvider::Read(const FacebookLoginResult& result) {
  const FacebookAccessToken token = result.AccessToken.value_or(FacebookAccessToken());
  std::string error;
  if (!result.Error.empty())
    error = result.Error;
  else if (result.Cancelled || result.RawResult.empty())
    error = "Login process was cancelled";
  else if (core::IsBlank(token.TokenString))
    error = "Token was null";
  else if (core::IsBlank(token.UserId))
    error = "UserID was null";
  else if (!IsLogged())
    error = "Facebook has logged the player out again";
  if (!error.empty()) {
    _logger->LogError("Failed to login on Facebook: {0}", {error});
    return error;
  }
  _player = {token.UserId, token.TokenString, {}};
  return _player;
}

bool FacebookProvider::Logout() {
  _facebook->Sdk().LogOut();
  return true;
}

}  // namespace platform
