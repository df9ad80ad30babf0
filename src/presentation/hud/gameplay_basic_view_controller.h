#pragma once

#include "engine/core/event.h"
#include "ui/framework/view_controller.h"

namespace match {
class AbstractGameLoop;
class IGameplayHandler;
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
class GameplayBasicViewController final : public ui::ViewControllerImplementation<GameplayBasicView> {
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

// Over a player's first match, which shows nothing but the court.
class GameplayEmptyViewController final : public ui::ViewControllerImplementation<GameplayBasicView> {
 public:
  explicit GameplayEmptyViewController(std::shared_ptr<match::IGameplayHandler> gameplayHandler);

 protected:
  void Dismiss() override;
  void OnApplicationPause(bool pause) override;

 private:
  const std::shared_ptr<match::IGameplayHandler> _gameplayHandler;
};

}  // namespace presentation
