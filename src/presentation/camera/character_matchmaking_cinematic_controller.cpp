/*
 * Films one character for a picture on a texture, apart from the main camera. Create builds the
 * whole rig: an anchor with two mirrored tracks, a virtual camera on a dolly, and a real camera
 * that draws. Play starts a timeline that moves the dolly, and beside it a routine that takes the
 * character through a stroke. LateUpdate then carries the virtual camera's result over to the real
 * one. SetCharacter should come before Play, since the routine ends early without a character.
 */
#include "presentation/camera/character_matchmaking_cinematic_controller.h"

#include "engine/animation/timeline.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/render/camera.h"
#include "engine/render/rig/camera_aims.h"
#include "engine/render/rig/camera_bodies.h"
#include "match/simulation/config/animation_metadata.h"
#include "presentation/characters/character_gameplay_non_dominant_hand_ik.h"
#include "presentation/characters/character_gameplay_visual.h"

namespace presentation {

using core::SceneObject;
using core::Transform;
using core::Vector3;

namespace {

constexpr double kSeconds = 2.4;

// Creates a track from the character's side to their front. `side` is 1, or −1 for the other side.
render::DollyPath& CreateTrack(Transform& anchor, float side) {
  auto& track = SceneObject::Create("Track", &anchor).Add<render::DollyPath>();
  // The three points lie about 3.1 from the anchor on the ground plane, so the character keeps
  // roughly the same size while the camera rises from 0.9 to 1.3. A side of −1 mirrors x alone.
  track.points = {{side * 2.6f, 0.9f, 1.6f}, {side * 1.9f, 1.1f, 2.5f}, {side * 0.9f, 1.3f, 3}};
  return track;
}

std::shared_ptr<const animation::TimelineAsset> Ride(render::TrackedDolly& dolly) {
  const auto move = [dolly = core::Ref<render::TrackedDolly>(&dolly)](float progress) {
    // The path is looked up on each call, so one timeline serves both tracks, and nothing moves
    // before Play has set one. The smooth step starts and ends gently: at a quarter of the time
    // the dolly has gone only 0.156 of the way.
    if (dolly && dolly->path) dolly->position = core::SmoothStep(0, 1, progress) * dolly->path->Last();
  };
  auto asset = std::make_shared<animation::TimelineAsset>();
  asset->tracks = {{.name = "Camera", .clips = {animation::TimelineClip::Progress(0, kSeconds, move)}}};
  return asset;
}

}  // namespace

CharacterMatchmakingCinematicController& CharacterMatchmakingCinematicController::Create() {
  SceneObject& object = SceneObject::Create("MatchmakingCinematic");
  auto& cinematic = object.Add<CharacterMatchmakingCinematicController>();
  Transform& anchor = SceneObject::Create("Anchor", &object.GetTransform()).GetTransform();
  Transform& chest = SceneObject::Create("Chest", &anchor).GetTransform();
  // The chest hangs from the anchor, so it moves along when SetCharacter places the anchor.
  chest.SetLocalPosition({0, 1.2f, 0});
  cinematic._anchorTransform = &anchor;
  cinematic._track = &CreateTrack(anchor, 1);
  cinematic._trackFlipped = &CreateTrack(anchor, -1);

  SceneObject& view = SceneObject::Create("View", &object.GetTransform());
  auto& virtualCamera = view.Add<render::VirtualCamera>();
  virtualCamera.priority = INT32_MIN;  // the main camera never shows this view
  virtualCamera.lookAt = &chest;
  cinematic._virtualCamera = &virtualCamera;
  cinematic._trackedDolly = &view.Add<render::TrackedDolly>();
  cinematic._composer = &view.Add<render::Composer>();
  cinematic._composer->damping = 0;

  auto& camera = SceneObject::Create("Eye", &object.GetTransform()).Add<render::Camera>();
  // Both lenses get the same angle, because LateUpdate copies only position and rotation. With
  // different angles the composer would place the chest for another picture than the one drawn.
  camera.fieldOfView = virtualCamera.lens.fieldOfView = 36;
  camera.farPlane = 8;  // nothing but the character
  camera.backgroundColor = core::Color::Clear;
  camera.depth = -1;  // drawn before the camera that shows this picture
  // Stays off until SetRenderTexture supplies a target.
  camera.SetEnabled(false);
  cinematic._camera = &camera;

  cinematic._timeline = &object.Add<animation::Timeline>(Ride(*cinematic._trackedDolly));
  cinematic._timeline->atEnd = animation::Timeline::AtEnd::Hold;
  return cinematic;
}

void CharacterMatchmakingCinematicController::SetCharacter(CharacterGameplayVisual& character) {
  _character = &character;
  // The place is copied once, so a character who moves later has to be set again.
  _anchorTransform->SetPosition(character.GetTransform().Position());
  _anchorTransform->SetRotation(character.GetTransform().Rotation());
  _nonDominantHandIK = character.GetObject().GetInChildren<CharacterGameplayNonDominantHandIK>();
}

void CharacterMatchmakingCinematicController::SetRenderTexture(
    std::shared_ptr<render::RenderTarget> texture) {
  _camera->targetTexture = std::move(texture);
  // Passing null turns the camera off, as it would otherwise draw without a texture.
  _camera->SetEnabled(_camera->targetTexture != nullptr);
}

void CharacterMatchmakingCinematicController::SetScreenPosition(core::Vector2 position) {
  _composer->screenX = position.x;
  _composer->screenY = position.y;
}

void CharacterMatchmakingCinematicController::Play(render::DollyPath& track) {
  _trackedDolly->path = &track;
  // Stopping first lets a second call start from the beginning, as the timeline holds its end.
  _timeline->Stop();
  _timeline->Play();
  StartRoutine(Swing());
}

void CharacterMatchmakingCinematicController::Update() {
  // The component may be missing from the character, and either of the two may be gone by now.
  if (_nonDominantHandIK && _character)
    _nonDominantHandIK->SetIKWeight(_character->GetNonDominantHandIKWeight());
}

void CharacterMatchmakingCinematicController::LateUpdate() {
  // No brain drives this virtual camera here, so it is advanced by hand before its state is read.
  _virtualCamera->Advance(core::Time::Delta(), _camera->Aspect());
  const render::CameraState& state = _virtualCamera->State();
  _camera->GetTransform().SetPosition(state.FinalPosition());
  _camera->GetTransform().SetRotation(state.FinalOrientation());
}

// Sets the flags that belong together for the strong forehand. It doesn't check _character, so
// callers do that first.
void CharacterMatchmakingCinematicController::SetStroke(bool prepares) {
  _character->SetForehandGroundStroke(prepares);
  _character->SetPrepare(prepares);
  _character->SetOptimal(prepares);
  _character->SetStrong(prepares);
}

core::Routine CharacterMatchmakingCinematicController::Swing() {
  using enum match::StrokeType;
  // Has to match the flags in SetStroke, since the durations below are looked up for this stroke.
  constexpr match::StrokeType stroke = Forehand | Ground | Optimal | Strong;
  const float step = core::Time::FixedDelta();
  co_await core::Seconds(0.2);
  // The character can disappear during a wait, so the routine checks again after each one before
  // it goes on.
  if (!_character) co_return;
  SetStroke(true);
  const match::AnimationMetadata& metadata = _character->AnimationMetadata();
  const double begin = core::Time::Now();
  // Durations come in ticks: 30 ticks of 0.02 s make 0.6 s. Both are read before the next wait, so
  // the metadata isn't needed once the character may be gone.
  const double seconds = step * float(metadata.GetPrepareAnimationTickDuration(stroke, step));
  const float swing = step * float(metadata.GetStrokeTickDuration(stroke, step));
  while (_character && core::Time::Now() <= begin + seconds) {
    // Runs from 0 up to 1 at most, as the loop ends once the time is over.
    _character->SetTime(float((core::Time::Now() - begin) / seconds));
    co_await core::NextFrame();
  }
  if (!_character) co_return;
  _character->SetSwing(true);
  co_await core::Seconds(swing);
  if (!_character) co_return;
  // The stroke flags stay on through the swing and are cleared only after it.
  SetStroke(false);
  _character->SetSwing(false);
}

}  // namespace presentation
