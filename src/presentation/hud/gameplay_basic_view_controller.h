#pragma once

#include "engine/core/event.h"
#include "ui/framework/view_controller.h"

namespace match {
class AbstractGameLoop;
class IMatchAnalytics;
}  // namespace match
namespace metagame {
class IMetagameViewNavigationCache;
}
namespace ui {
class ISceneWireframe;
}

namespace presentation {

// The bare screen over practice and the minigames, which put their own things on it.
class GameplayBasicView : public ui::CanvasView {
 public:
  static GameplayBasicView& Create();
};

// Starts the game when it is presented, and ends the game when it is dismissed.
class GameplayBasicViewController : public ui::ViewControllerImplementation<GameplayBasicView> {
 public:
  struct Dependencies {
    std::shared_ptr<match::AbstractGameLoop> GameLoop;
    std::shared_ptr<ui::ISceneWireframe> SceneWireframe;
    std::shared_ptr<match::IMatchAnalytics> Analytics;
    core::Ref<core::SceneObject> Arena;                                           // may be null
    std::shared_ptr<metagame::IMetagameViewNavigationCache> ViewNavigationCache;  // may be null
  };
  GameplayBasicViewController(GameplayBasicView& view, Dependencies surroundings);

  core::Event<> OnBackClicked;

  void SetDestroyObjectsCallback(std::function<void()> callback) { _destroyObjects = std::move(callback); }
  void SetOnApplicationPauseCallback(std::function<void(bool)> callback) { _onPause = std::move(callback); }
  // The name under which the device's performance is measured. Without a name, it isn't measured.
  void SetLumettaMarker(std::string name) { _lumettaMarker = std::move(name); }

  void OnApplicationBackKeyPressed() override;

 protected:
  void Present() override;
  void Dismiss() override;
  void Back() override { OnBackClicked.Raise(); }
  void OnApplicationPause(bool pause) override;

 private:
  const Dependencies _surroundings;
  std::function<void()> _destroyObjects;
  std::function<void(bool)> _onPause;
  std::string _lumettaMarker;
};

// The screen over a new player's first lesson. Leaving the app for a moment doesn't count as interrupting the
// practice.
class GameplayEmptyViewController final : public GameplayBasicViewController {
 public:
  using GameplayBasicViewController::GameplayBasicViewController;

 protected:
  void OnApplicationPause(bool) override {}
};

}  // namespace presentation
