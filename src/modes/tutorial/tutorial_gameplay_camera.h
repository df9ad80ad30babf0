#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/quaternion.h"
#include "engine/core/vector.h"

namespace core {
class Tween;
}
namespace presentation {
class GameplayCamera;
}
namespace render {
class Camera;
}

namespace modes {

// Takes the picture over from the match camera of a guided match, to fly to what is explained and back.
class TutorialGameplayCamera : public core::Behaviour {
 public:
  static TutorialGameplayCamera& Create(presentation::GameplayCamera& gameCamera);

  presentation::GameplayCamera& GameCamera() const { return *_gameCamera; }
  render::Camera& TutorialCamera() const { return *_tutorialCamera; }
  bool IsTutorialCameraEnabled() const { return _tutorialCameraEnabled; }

  void TutorialCameraEnable(core::Vector3 position, core::Vector3 eulerAngles);
  void TutorialCameraDisable();

 private:
  core::Tween& Fly(core::Vector3 position, core::Quaternion rotation, float seconds);

  core::Ref<presentation::GameplayCamera> _gameCamera;
  core::Ref<render::Camera> _tutorialCamera;
  core::Ref<core::Tween> _flight;
  bool _tutorialCameraEnabled = false;
};

}  // namespace modes
