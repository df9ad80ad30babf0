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

// Starts the game as it is presented, and ends it with its dismissal.
class GameplayBasicViewController : public ui::ViewControllerImplementation<GameplayBasicView> {
 public:
  struct Surroundings {
    std::shared_ptr<match::AbstractGameLoop> GameLoop;
    std::shared_ptr<ui::ISceneWireframe> SceneWireframe;
    std::shared_ptr<match::IMatchAnalytics> Analytics;
    core::Ref<core::SceneObject> Arena;                                           // may be null
    std::shared_ptr<metagame::IMetagameViewNavigationCache> ViewNavigationCache;  // may be null
  };
  GameplayBasicViewController(GameplayBasicView& view, Surroundings surroundings);

  core::Event<> OnBackClicked;

  void SetDestroyObjectsCallback(std::function<void()> callback) { _destroyObjects = std::move(callback); }
  void SetOnApplicationPauseCallback(std::function<void(bool)> callback) { _onPause = std::move(callback); }
  // The name under which the device's performance is measured; none: it isn't.
  void SetLumettaMarker(std::string name) { _lumettaMarker = std::move(name); }

  void OnApplicationBackKeyPressed() override;

 protected:
  void Present() override;
  void Dismiss() override;
  void Back() override { OnBackClicked.Raise(); }
  void OnApplicationPause(bool pause) override;

 private:
  const Surroundings _around;
  std::function<void()> _destroyObjects;
  std::function<void(bool)> _onPause;
  std::string _lumettaMarker;
};

// Over a new player's first lesson. Who leaves it for a moment hasn't interrupted his practice.
class GameplayEmptyViewController final : public GameplayBasicViewController {
 public:
  using GameplayBasicViewController::GameplayBasicViewController;

 protected:
  void OnApplicationPause(bool) override {}
};

}  // namespace presentation
