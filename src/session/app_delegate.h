#pragma once

#include "engine/core/event.h"

namespace ui {
class IBasicViewControllerFactory;
}

namespace session {

class GameInitializer;
struct RootServices;

// What sessions and screens may ask of the running game.
class IAppDelegate {
 public:
  virtual ~IAppDelegate() = default;
  // Ends the session and begins another one. The old session stays in memory until the end of the frame, so
  // that callers in it can finish.
  virtual void RestartGame() = 0;
};

// State that all sessions of this process share.
struct AppDelegateState {
  bool AppOpenedSent = false;
};

// The client's root. It has one session at a time and passes application events to it.
class AppDelegate final : public core::Object, public IAppDelegate {
 public:
  explicit AppDelegate(std::shared_ptr<const RootServices> root);
  ~AppDelegate() override;

  void StartGame();
  void RestartGame() override;

  const std::shared_ptr<GameInitializer>& Session() const { return _initializer; }  // null before the start

 private:
  void Begin();
  void End();
  void OnFocus(bool focus);
  void OnPause(bool pause);
  void OnQuit();

  const std::shared_ptr<const RootServices> _root;
  const std::shared_ptr<AppDelegateState> _appDelegateState = std::make_shared<AppDelegateState>();
  std::shared_ptr<GameInitializer> _initializer;
  core::Connection _keys;
};

}  // namespace session
