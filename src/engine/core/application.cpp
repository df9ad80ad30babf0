#include "engine/core/application.h"

#include "engine/core/frame.h"
#include "engine/core/guard.h"
#include "engine/core/preferences.h"
#include "engine/core/scene.h"

namespace core {

namespace {

template <class F>
void ForEachRunning(F&& tell) {
  std::vector<Ref<Behaviour>> running;
  for (Behaviour* behaviour : Scene::FindAll<Behaviour>()) running.emplace_back(behaviour);
  for (const Ref<Behaviour>& behaviour : running)
    if (behaviour && behaviour->IsRunning()) tell(*behaviour);
}

}  // namespace

void Application::SetPaused(bool paused) {
  if (paused == std::exchange(_isPaused, paused)) return;
  ForEachRunning([&](Behaviour& b) { b.Call("OnApplicationPause", [&] { b.OnApplicationPause(paused); }); });
  Guarded("Application::PauseChanged", [&] { PauseChanged.Raise(paused); });
  if (paused)
    Preferences::Flush();
  else
    Frame::ForgetStall();
}

void Application::SetFocused(bool focused) {
  if (focused == std::exchange(_isFocused, focused)) return;
  ForEachRunning([&](Behaviour& b) { b.Call("OnApplicationFocus", [&] { b.OnApplicationFocus(focused); }); });
  Guarded("Application::FocusChanged", [&] { FocusChanged.Raise(focused); });
}

void Application::End() {
  _isQuitting = true;
  ForEachRunning([](Behaviour& b) { b.Call("OnApplicationQuit", [&] { b.OnApplicationQuit(); }); });
  Guarded("Application::Quitting", [] { Quitting.Raise(); });
  Frame::Reset();
  Preferences::Flush();
}

}  // namespace core
