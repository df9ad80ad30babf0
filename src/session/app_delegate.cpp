#include "session/app_delegate.h"

#include "engine/core/application.h"
#include "engine/core/frame.h"
#include "engine/core/time.h"
#include "foundation/client/key_input_handler.h"
#include "platform/modules/observability_tools_wrapper.h"
#include "platform/telemetry/game_metrics.h"
#include "session/game_initializer.h"
#include "session/root_services.h"
#include "session/startup_loading_time.h"

namespace session {

using core::Application;
using platform::ObservabilityToolsWrapper;

AppDelegate::AppDelegate(std::shared_ptr<const RootServices> root)
    : _root(std::move(root)),
      _keys(core::Frame::Add(core::Phase::Dispatch, "keys", [keys = _root->InputHandler] {
        if (!core::Application::IsPaused()) keys->Update();  // while paused, keys go to other programs
      })) {
  Application::FocusChanged.Add<&AppDelegate::OnFocus>(this);
  Application::PauseChanged.Add<&AppDelegate::OnPause>(this);
  Application::Quitting.Add<&AppDelegate::OnQuit>(this);
}

AppDelegate::~AppDelegate() { End(); }

void AppDelegate::StartGame() {
  const double now = core::Time::Real();
  const double beginning = platform::PlatformManagedMetrics::BeforeSplashScreenTime.value_or(now);
  _root->StartupLoadingTime->SetupMode(false, std::llround((now - beginning) * 1000));
  const TimedStep step(_root->StartupLoadingTime, "AppDelegate", "StartGame");
  Begin();
}

void AppDelegate::RestartGame() {
  _root->StartupLoadingTime->SetupMode(true);
  const TimedStep step(_root->StartupLoadingTime, "AppDelegate", "RestartGame");
  ObservabilityToolsWrapper::Log("AppDelegate RestartGame");
  End();
  Begin();
}

void AppDelegate::Begin() {
  _initializer = core::Make<GameInitializer>(_root, this, _appDelegateState);
  _initializer->Initialize();
}

void AppDelegate::End() {
  if (const auto ended = std::exchange(_initializer, nullptr)) ended->Destroy();
}

void AppDelegate::OnFocus(bool focus) {
  ObservabilityToolsWrapper::Log(std::string("AppDelegate OnApplicationFocus ") + (focus ? "True" : "False"));
  if (const auto current = _initializer) current->OnApplicationFocus(focus);
}

void AppDelegate::OnPause(bool pause) {
  ObservabilityToolsWrapper::Log(std::string("AppDelegate OnApplicationPause ") + (pause ? "True" : "False"));
  if (const auto current = _initializer) current->OnApplicationPause(pause);
}

void AppDelegate::OnQuit() {
  ObservabilityToolsWrapper::Log("AppDelegate OnApplicationQuit");
  if (const auto current = _initializer) current->OnApplicationQuit();
  End();  // while the game's screens still exist
}

}  // namespace session
