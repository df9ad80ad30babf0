#include "modes/tutorial/tutorial_gameplay_camera.h"

#include "engine/core/scene_object.h"
#include "engine/core/tween.h"
#include "engine/render/camera.h"
#include "presentation/camera/gameplay_camera.h"

namespace modes {

using core::Quaternion;
using core::SceneObject;
using core::Vector3;

TutorialGameplayCamera& TutorialGameplayCamera::Create(presentation::GameplayCamera& gameCamera) {
  SceneObject& object = SceneObject::Create("TutorialGameplayCamera");
  auto& tutorial = object.Add<TutorialGameplayCamera>();
  tutorial._gameCamera = &gameCamera;
  SceneObject& eye = SceneObject::Create("TutorialCamera", &object.GetTransform());
  eye.SetActive(false);
  auto& camera = eye.Add<render::Camera>();
  camera.fieldOfView = gameCamera.Camera().fieldOfView;
  camera.backgroundColor = presentation::GameplayCamera::Background;
  gameCamera.Camera().depth = -0.2f;
  camera.depth = -0.1f;  // above the game camera, below the match's own screen
  tutorial._tutorialCamera = &camera;
  return tutorial;
}

core::Tween& TutorialGameplayCamera::Fly(Vector3 position, Quaternion rotation, float seconds) {
  if (_flight) _flight->Kill();
  core::Transform& eye = _tutorialCamera->GetTransform();
  core::Tween& flight = core::Sequence::Create(*this)
                            .Append(core::TweenLocalPosition(eye, position, seconds))
                            .Join(core::TweenLocalRotation(eye, rotation, seconds));
  _flight = &flight;
  return flight;
}

void TutorialGameplayCamera::TutorialCameraEnable(Vector3 position, Vector3 eulerAngles) {
  constexpr float seconds = 0.5f;
  const core::Transform& from = _gameCamera->Camera().GetTransform();
  _tutorialCamera->GetTransform().SetPosition(from.Position());
  _tutorialCamera->GetTransform().SetRotation(from.Rotation());
  _tutorialCamera->GetObject().SetActive(true);
  _tutorialCameraEnabled = true;
  _gameCamera->SetOverrideCamera(_tutorialCamera.Get());
  Fly(position, Quaternion::Euler(eulerAngles.x, eulerAngles.y, eulerAngles.z), seconds);
}

void TutorialGameplayCamera::TutorialCameraDisable() {
  constexpr float seconds = 0.25f;
  _tutorialCameraEnabled = false;
  _gameCamera->SetOverrideCamera(nullptr);
  const core::Transform& to = _gameCamera->Camera().GetTransform();
  Fly(to.Position(), to.Rotation(), seconds).OnEnd([this] { _tutorialCamera->GetObject().SetActive(false); });
}

}  // namespace modes
