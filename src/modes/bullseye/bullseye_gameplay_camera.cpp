/*
 * Builds three camera shots as timelines and plays them on one virtual camera, the view. Create
 * makes the view and the shots once; each play call switches the view on and runs a shot from its
 * start, and SetMainCamera switches it off again. The view hangs below the slow target, so moving
 * that target carries the slow shot along, while the opening shots place the view in world space.
 * Since the shots share the view and the director, starting one ends the one before.
 */
#include "modes/bullseye/bullseye_gameplay_camera.h"

#include "engine/animation/timeline.h"
#include "engine/core/scene_object.h"
#include "presentation/camera/gameplay_camera.h"
#include "presentation/camera/gameplay_virtual_camera.h"
#include "presentation/input/swipe_trail.h"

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

  // The player stands on the negative half.
  const View above = View::Towards({-0.6f, 0, -6}, {2, 13, -27});
  const View beside = View::Towards({-0.6f, 0, -1}, {-4, 8, -24.5f});
  // The shots copy _view and _gameCamera into their lambdas, so both must be set before this
  // point.
  bullseye._cameraIntro = bullseye.CreateOpening("Intro", 3, above, beside);
  bullseye._cameraStarting = bullseye.CreateOpening("Starting", 1.2, beside, {});
  bullseye._cameraSlow = CreateShot("Slow", 1.6, [view = bullseye._view](float way) {
    if (!view) return;
    // Relative to the slow target: from 5 units away and 2.2 up, the view draws back to 9 units
    // and 2.6 up.
    view->SetLocalPosition(Lerp(Vector3{-1.5f, 2.2f, -5}, Vector3{0.8f, 2.6f, -9}, way));
    view->LookAt(view->Parent()->Position());
  });

  bullseye._director = &object.Add<animation::Timeline>();
  bullseye._director->atEnd = animation::Timeline::AtEnd::Hold;
  return bullseye;
}

BullseyeGameplayCamera::Shot BullseyeGameplayCamera::CreateShot(const char* name, double seconds,
                                                                std::function<void(float way)> move) {
  auto shot = std::make_shared<animation::TimelineAsset>();
  shot->name = name;
  // Eases both ends: after a quarter of the time, the shot has covered only about 0.16 of its way.
  const auto ease = [move = std::move(move)](float progress) { move(core::SmoothStep(0, 1, progress)); };
  shot->tracks = {{.name = "Camera", .clips = {animation::TimelineClip::Progress(0, seconds, ease)}}};
  return shot;
}

BullseyeGameplayCamera::Shot BullseyeGameplayCamera::CreateOpening(const char* name, double seconds,
                                                                   View from, std::optional<View> to) {
  const auto move = [view = _view, match = _gameCamera, from, to](float way) {
    if (!view || !match) return;
    // Read at every step, so a shot without `to` ends where the match camera is by then, even if
    // that has moved since the start.
    const render::CameraState& matchs = match->RallyCamera().Rig().State();
    const View end = to.value_or(View{matchs.FinalPosition(), matchs.FinalOrientation()});
    view->SetPosition(Lerp(from.Position, end.Position, way));
    view->SetRotation(Slerp(from.Rotation, end.Rotation, way));
  };
  return CreateShot(name, seconds, move);
}

void BullseyeGameplayCamera::PlayOpening(const Shot& shot) {
  Play(shot);
  _gameCamera->Cut();
}

// Hides the player's last swipe, which would cover the ball.
void BullseyeGameplayCamera::PlaySlow() {
  Play(_cameraSlow);
  // Clears only the swipe layer's bit. SetMainCamera sets it again.
  _gameCamera->Camera().cullingMask &= ~(1u << presentation::kSwipeLayer);
}

void BullseyeGameplayCamera::Play(const Shot& shot) {
  _view->GetObject().SetActive(true);
  _director->Stop();
  _director->Play(shot);
  // Poses the view at once, so that it doesn't linger where the last shot left it.
  _director->Evaluate();
}

void BullseyeGameplayCamera::PlaySlowUpdateTarget(Vector3 position) {
  _transformSlowTarget->SetPosition(position);
}

void BullseyeGameplayCamera::SetMainCamera() {
  _director->Stop();
  _view->GetObject().SetActive(false);
  _gameCamera->Camera().cullingMask |= 1u << presentation::kSwipeLayer;
}

bool BullseyeGameplayCamera::IsAnimating() const {
  // The director holds its last pose, so being at the end has to be told from the time.
  return _director->IsPlaying() && _director->Time() < _director->Duration();
}

}  // namespace modes
