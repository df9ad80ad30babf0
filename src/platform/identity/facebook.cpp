#include "platform/identity/facebook.h"

#include "engine/core/preferences.h"

namespace platform {

Facebook::Facebook(std::shared_ptr<IPlatformLogger> logger, std::shared_ptr<IFacebookSdk> sdk)
    : _logger(std::move(logger)), _sdk(std::move(sdk)) {
  _logger->WithPrefix("[UA.Facebook]");
}

void Facebook::Init(std::function<void()> onInitComplete, std::function<void(bool)> onHideGame) {
  if (onHideGame) _gameHidden.push_back(std::move(onHideGame));
  const bool isInitialized = _sdk->IsInitialized();
  if (!isInitialized && _initState == InitState::InitFinished) {  // the SDK has failed to start
    if (onInitComplete) onInitComplete();
    return;
  }
  if (onInitComplete) _initCompleted.push_back(std::move(onInitComplete));
  if (isInitialized) {
    _logger->LogWarning(
        "Facebook is already initialized.\nThe current 'onHideUnity' callback is being ignored since "
        "'FB.Init' was already called before. The function registered in the first 'FB.Init' call is what is "
        "being used.");
    return OnInitComplete();
  }
  if (std::exchange(_initState, InitState::InitCalled) != InitState::Uninitialized) return;
  const core::Life life = GetLife();
  _sdk->Init(
      [this, life] {
        if (life.IsAlive()) OnInitComplete();
      },
      [this, life](bool isGameShown) {
        if (!life.IsAlive()) return;
        for (const auto& callback : std::vector(_gameHidden)) callback(isGameShown);
      });
}

static constexpr std::string_view kTrackingConsent = "FacebookTrackingConsent";

bool Facebook::LoginTrackingConsent() { return core::Preferences::GetInt(kTrackingConsent) != 0; }
void Facebook::SetLoginTrackingConsent(bool isGranted) {
  core::Preferences::SetInt(kTrackingConsent, isGranted);
  core::Preferences::Save();
}

void Facebook::OnInitComplete() {
  _initState = InitState::InitFinished;
  for (const auto& callback : std::vector(_initCompleted)) callback();
}

}  // namespace platform
