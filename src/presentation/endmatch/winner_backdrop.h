#pragma once

#include "engine/core/behaviour.h"

namespace render {
class Camera;
}

namespace presentation {

// Sets the winner apart from the world behind them, which blurs while rays shine around them.
class WinnerBackdrop : public core::Behaviour {
 public:
  // `world` is the camera that has shown the winner so far. It is about to change to `fieldOfView`.
  static WinnerBackdrop& Create(render::Camera& world, core::SceneObject& winner, float fieldOfView);

 protected:
  void OnDestroy() override;

 private:
  core::Ref<core::SceneObject> _rays, _scoreboard;
};

}  // namespace presentation
