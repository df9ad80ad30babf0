#pragma once

#include "engine/core/behaviour.h"

namespace render {
class Camera;
}

namespace presentation {

// Sets the winner apart from the world behind him, which blurs while rays shine around him.
class WinnerBackdrop : public core::Behaviour {
 public:
  // `world` shows both so far, soon at this field of view.
  static WinnerBackdrop& Create(render::Camera& world, core::SceneObject& winner, float fieldOfView);

 protected:
  void OnDestroy() override;

 private:
  core::Ref<core::SceneObject> _rays, _scoreboard;
};

}  // namespace presentation
