#include "modes/bullseye/bullseye_gameplay_camera.h"

#include "engine/animation/timeline.h"
#include "engine/core/scene_object.h"
#include "engine/render/rig/virtual_camera.h"
#include "presentation/camera/gameplay_camera.h"

namespace modes {

using core::SceneObject;
using core::Transform;
using core::Vector3;

namespace {
constexpr int kBeforeAllOthers = INT32_MAX;
}

BullseyeGameplayCamera& BullseyeGameplayCamera::Create(presentation::GameplayCamera& gameCamera) {
  SceneObject& object = SceneObject::Create("BullseyeGameplayCamera");
  auto& bullseye = object.Add<BullseyeGameplayCamera>();
  bullseye._gameCamera = &gameCamera;
  Transform& target = SceneObject::Create("SlowTarget", &object.GetTransform()).GetTransform();
  bullseye._transformSlowTarget = &target;

  SceneObject& view = SceneObject::Create("View", &target);
  view.SetActive(false);
  auto& camera = view.Add<render::VirtualCamera>();
  camera.priority = kBeforeAllOthers;
  camera.lens.fieldOfView = 50;
  bullseye._view = &view.GetTransform();

  // The player stands on the negative half. Where the slow shot goes counts from its target.
  bullseye._cameraIntro =
      bullseye.CreateShot("Intro", 3, {{6, 5, 9}, {1.7f, 9.3f, -23.3f}, {0, 0, 6.4f}, {0, 0, 0}});
  bullseye._cameraStarting = bullseye.CreateShot(
      "Starting", 1.2, {{-3.5f, 1.6f, -8.5f}, {1.7f, 9.3f, -23.3f}, {0, 1.1f, -12}, {0, 0, 0}});
  bullseye._cameraSlow =
      bullseye.CreateShot("Slow", 1.6, {{-2.2f, 1.8f, -3.4f}, {0.8f, 1.2f, -2.8f}, {}, {}});

  bullseye._director = &object.Add<animation::Timeline>();
  bullseye._director->atEnd = animation::Timeline::AtEnd::Hold;
  return bullseye;
}

BullseyeGameplayCamera::Shot BullseyeGameplayCamera::CreateShot(const char* name, double seconds, Path path) {
  const auto move = [view = _view, path](float progress) {
    if (!view) return;
    const float way = core::SmoothStep(0, 1, progress);
    view->SetLocalPosition(Lerp(path.from, path.to, way));
    view->LookAt(view->Parent()->Position() + Lerp(path.lookFrom, path.lookTo, way));
  };
  auto shot = std::make_shared<animation::TimelineAsset>();
  shot->name = name;
  shot->tracks = {{.name = "Camera", .clips = {animation::TimelineClip::Progress(0, seconds, move)}}};
  return shot;
}

void BullseyeGameplayCamera::Play(const Shot& shot) {
  if (shot != _cameraSlow) _transformSlowTarget->SetPosition({});
  _view->GetObject().SetActive(true);
  _director->Stop();
  _director->Play(shot);
  _director->Evaluate();
}

void BullseyeGameplayCamera::PlaySlowUpdateTarget(Vector3 position) {
  _transformSlowTarget->SetPosition(position);
}

void BullseyeGameplayCamera::SetMainCamera() {
  _director->Stop();
  _view->GetObject().SetActive(false);
}

bool BullseyeGameplayCamera::IsAnimating() const {
  return _director->IsPlaying() && _director->Time() < _director->Duration();
}

}  // namespace modes
