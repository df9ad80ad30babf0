/*
 * Carries the picture from the match's camera to the winner and on to the shot for the result.
 * Three virtual views share one real camera, and control passes between them by priority: the
 * previous view starts at 10, the victory view rises to 11 and the stadium view to 12. Create
 * builds the rig switched off, and Setup must supply the characters and the gameplay camera before
 * PlayVictoryAnimationCinematic may run. From then on, delayed routines switch cameras and start
 * the blend, while a timeline sends the stinger and the end signal. The later steps rely on the
 * winner and the look-at target chosen at the start.
 */
#include "presentation/endmatch/end_match_camera.h"

#include "assets/procedural/court.h"
#include "engine/animation/timeline.h"
#include "engine/audio/sound_engine.h"
#include "engine/core/routine.h"
#include "engine/core/scene.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/core/tween.h"
#include "engine/render/camera.h"
#include "engine/render/rig/camera_aims.h"
#include "engine/render/rig/camera_brain.h"
#include "foundation/client/events/scriptable_event.h"
#include "presentation/ball/ball_visual.h"
#include "presentation/camera/gameplay_camera.h"
#include "presentation/characters/character_gameplay_visual.h"
#include "presentation/effects/line_referee_visual.h"
#include "presentation/endmatch/end_match_character_camera.h"
#include "presentation/endmatch/winner_backdrop.h"
#include "presentation/input/swipe_trail.h"

namespace presentation {

using core::SceneObject;
using core::Vector3;
using render::VirtualCamera;

namespace {

constexpr const char* kCharacterCamera = "CharacterCamera";
constexpr double kStinger = 0.45, kEnd = EndMatchCharacterCamera::Seconds;

VirtualCamera& CreateView(const char* name, core::Transform& rig, int priority) {
  auto& view = SceneObject::Create(name, &rig).Add<VirtualCamera>();
  view.priority = priority;
  return view;
}

// Leaves scale and parent alone. The field of view belongs to the lens and has to be copied
// separately.
void CopyPlace(core::Transform& to, const core::Transform& from) {
  to.SetPosition(from.Position());
  to.SetRotation(from.Rotation());
}

}  // namespace

EndMatchCamera& EndMatchCamera::Create() {
  SceneObject& object = SceneObject::Create("EndMatchCamera");
  auto& rig = object.Add<EndMatchCamera>();
  core::Transform& place = object.GetTransform();
  SceneObject& eye = SceneObject::Create("MainCamera", &place);
  eye.tag = "MainCamera";
  rig._mainCamera = &eye.Add<render::Camera>();
  rig._mainCamera->backgroundColor = GameplayCamera::Background;
  // The match keeps running, so its swipe trails and court markings are hidden.
  rig._mainCamera->cullingMask &= ~(1u << kSwipeLayer | 1u << kSignLayer);
  rig._brain = &eye.Add<render::CameraBrain>();
  rig._previousCamera = &CreateView("PreviousCamera", place, 10);
  rig._victoryCamera = &CreateView("VictoryCamera", place, 9);
  rig._victoryCamera->GetObject().Add<render::Composer>().damping = 0;
  rig._stadiumCamera = &CreateView("StadiumCamera", place, 8);
  auto& aim = rig._stadiumCamera->GetObject().Add<render::Composer>();
  aim.damping = 0;
  aim.screenY = 0.32f;  // leaves room for the result below
  rig.SetRunning(false);

  // The marker holds a reference that it checks before the call, so a signal without a living rig
  // does nothing.
  const auto at = [&rig](double time, const char* name, void (EndMatchCamera::*call)()) {
    return animation::TimelineMarker{time, name, [rig = core::Ref<EndMatchCamera>(&rig), call](auto&) {
                                       if (rig) (rig.Get()->*call)();
                                     }};
  };
  auto victory = std::make_shared<animation::TimelineAsset>();
  victory->name = "Victory";
  // Runs one second past the end signal, to 3.5 s, so the winner's camera object is still active
  // when the stadium view takes over.
  victory->tracks = {{.name = kCharacterCamera, .clips = {animation::TimelineClip::Activation(0, kEnd + 1)}},
                     {.name = "Signals",
                      .markers = {at(kStinger, "Stinger", &EndMatchCamera::PlayEndMatchStinger),
                                  at(kEnd, "End", &EndMatchCamera::OnNotify)}}};
  rig._playableDirector = &object.Add<animation::Timeline>(std::move(victory));
  // Holding the last moment keeps the winner's camera object active, and with it the turn towards
  // the audience, while the result is shown.
  rig._playableDirector->atEnd = animation::Timeline::AtEnd::Hold;
  return rig;
}

// Switching on leaves the main camera dark, because SwitchToMainCamera enables it once the match's
// camera is gone. Switching off takes effect on all of them at once.
void EndMatchCamera::SetRunning(bool running) {
  _brain->SetEnabled(running);
  for (const auto& view : {_previousCamera, _victoryCamera, _stadiumCamera}) view->SetEnabled(running);
  if (!running) _mainCamera->SetEnabled(false);
}

// Must come before the cinematic, which uses the characters and the gameplay camera without
// checking them. The arena may be null; then the crowd's haze stays as it is.
void EndMatchCamera::Setup(CharacterGameplayVisual& player, CharacterGameplayVisual& opponent,
                           GameplayCamera& gameplayCamera, SceneObject* arena) {
  _playerVisual = &player;
  _opponentVisual = &opponent;
  _gameplayCamera = &gameplayCamera;
  _arena = arena;
  SetRunning(false);
}

void EndMatchCamera::PlayVictoryAnimationCinematic(std::function<void()> onVictoryAnimationComplete,
                                                   bool playerWon) {
  _onVictoryAnimationComplete = std::move(onVictoryAnimationComplete);
  const render::Camera& shown = _gameplayCamera->Camera();
  // The first view starts exactly where the match's camera stands, with the same field of view, so
  // the change of cameras causes no jump.
  CopyPlace(_previousCamera->GetTransform(), shown.GetTransform());
  _previousCamera->lens.fieldOfView = shown.fieldOfView;

  CharacterGameplayVisual& winner = playerWon ? *_playerVisual : *_opponentVisual;
  _winner = &winner;
  EndMatchCharacterCamera& character = *winner.CharacterVictoryCamera();
  // The celebration copies this flag when it is constructed, so it has to be set before the
  // timeline starts.
  character.isOpponent = !playerWon;
  const VirtualCamera& first = character.FirstCamera();
  _victoryCamera->lookAt = first.lookAt;
  // Leaves room on the side of the winner's racket.
  _victoryCamera->GetObject().Get<render::Composer>()->screenX = winner.GetLeftHanded() ? 0.38f : 0.62f;
  _victoryCamera->lens.fieldOfView = first.lens.fieldOfView;
  // Under the winner's pivot, the view inherits the swing and the approach that the character's
  // own timeline gives to that pivot. The local position comes from CameraPosition, since it may
  // have to be raised over the net.
  _victoryCamera->GetTransform().SetParent(first.GetTransform().Parent(), false);
  _victoryCamera->GetTransform().SetLocalPosition(character.CameraPosition());
  // The stadium camera looks straight from the front, with room above and below.
  _stadiumCamera->lookAt = first.lookAt;
  _stadiumCamera->lens.fieldOfView = first.lens.fieldOfView;
  // Hangs below the camera object and not below its pivot, so the swing and the approach don't
  // move this view.
  _stadiumCamera->GetTransform().SetParent(&character.GetTransform(), false);
  _stadiumCamera->GetTransform().SetLocalPosition({0, 1.1f, 8.6f});

  SetRunning(true);
  // Comes before playing, so that the racket's resting place is stored before the celebration can
  // move it.
  character.SetBindings(winner.Animator());
  // Ties the activation track to the winner's camera object. Activating that object is what starts
  // the celebration and the turn to the audience.
  _playableDirector->Bind(kCharacterCamera, &character.GetObject());
  _playableDirector->Play();
  StartRoutine(core::CallAfter(0, [this] { SwitchToMainCamera(); }));
  // The blend lasts from about 0.25 s to 0.75 s, so the stinger at 0.45 s sounds while the camera
  // is still on its way.
  StartRoutine(core::CallAfter(PreviousToVictoryBlendDelay, [this] { BlendToVictory(); }));
}

void EndMatchCamera::SwitchToMainCamera() {
  if (_gameplayCamera) {
    // The match still shows the last ball. Below the match's camera, the ball is hidden together with it.
    if (auto* ball = core::Scene::FindFirst<BallVisual>()) {
      ball->ClearTrails();
      ball->GetTransform().SetParent(&_gameplayCamera->GetTransform());
    }
    _gameplayCamera->GetObject().SetActive(false);
  }
  _mainCamera->SetEnabled(true);
  // The sound has to be heard from the new camera, since the object of the old one has just been
  // switched off.
  audio::SoundEngine::Get().listener = &_mainCamera->GetTransform();
  foundation::ScriptableEventInstance<foundation::CameraScriptableEvent>("SwitchCameraEvent")
      .Instance->Raise(_mainCamera.Get());
}

void EndMatchCamera::BlendToVictory() {
  // Without a target, the previous view stays on until the end signal, which raises the stadium
  // view in any case.
  if (!_victoryCamera || !_victoryCamera->lookAt) return;
  // The line referees' seats would stand right behind a winner at the far end.
  if (const auto* referees = core::Scene::FindFirst<LineRefereeVisual>()) referees->Leave();
  // The duration has to be set before the priority changes, because the change of priority is what
  // starts the blend.
  _brain->defaultBlend.seconds = PreviousToVictoryBlendDuration;
  _victoryCamera->priority = _previousCamera->priority + 1;
  _blendStart = core::Time::Now();
  // Remembers where the winner stood in the first picture. Measured from the previous view, it
  // doesn't depend on how far the main camera has already moved.
  _winnerAtStart = TowardsWinner(_previousCamera->GetTransform());
  render::CameraBrain::AnyUpdated().Add<&EndMatchCamera::KeepWinnerInPicture>(this);
  if (_winner == _playerVisual && _arena)  // behind the opponent, the stands fill the picture
    core::Tween::Run(*this, PreviousToVictoryBlendDuration, [this](float way) {
      // Checked again on each step, as the arena may go away during the half second.
      if (_arena) assets::BlendCrowdHaze(*_arena, way);
    });
}

// Returns the direction to the winner in the space of `eye`.
core::Vector3 EndMatchCamera::TowardsWinner(const core::Transform& eye) const {
  // Subtracting positions gives the direction in the world, and the inverse rotation turns it into
  // the eye's own space, where it stands for a place in the picture.
  const Vector3 way = _victoryCamera->lookAt->Position() - eye.Position();
  return Inverse(eye.Rotation()) * way.Normalized();
}

// Both views show the winner, but the camera would look past them in between. This turns the camera so that
// the winner moves evenly over the picture from one place to the other.
void EndMatchCamera::KeepWinnerInPicture(render::CameraBrain& brain) {
  // The event reports updates of any brain, so others are ignored. Outside a blend, the views aim
  // by themselves.
  if (&brain != _brain.Get() || !brain.IsBlending() || !_victoryCamera || !_victoryCamera->lookAt) return;
  const float progress = float(core::Time::Now() - _blendStart) / PreviousToVictoryBlendDuration;
  // Eases in and out: after 0.125 s of 0.5 s, progress is 0.25 but the way is only about 0.16.
  const float way = core::SmoothStep(0, 1, progress);
  core::Transform& eye = _mainCamera->GetTransform();
  const render::CameraState& end = _victoryCamera->State();
  // Computed anew on each update, because the victory view moves with its pivot while the blend
  // runs.
  const Vector3 atEnd = Inverse(end.FinalOrientation()) *
                        (_victoryCamera->lookAt->Position() - end.FinalPosition()).Normalized();
  const Vector3 wanted = Lerp(_winnerAtStart, atEnd, way).Normalized();
  // The added turn maps the wanted direction onto the present one. Seen from the turned eye, the
  // winner therefore appears in the wanted direction. Swapping the two arguments would double the
  // error instead of removing it.
  eye.SetRotation(eye.Rotation() * core::Quaternion::FromTo(wanted, TowardsWinner(eye)));
}

void EndMatchCamera::PlayEndMatchStinger() {
  if (_onPlayEndMatchStinger) _onPlayEndMatchStinger();
}

void EndMatchCamera::OnNotify() {
  // A blend of 0 seconds is a cut. It replaces the duration of the earlier blend and must be set
  // before the priority rises.
  _brain->defaultBlend = {core::Ease::Linear, 0};
  if (_stadiumCamera && _victoryCamera)
    _stadiumCamera->priority = std::max(_previousCamera->priority, _victoryCamera->priority) + 1;
  // Created once and then kept, so a repeated signal doesn't stack a second backdrop.
  if (_winner && _stadiumCamera && !_backdrop)
    _backdrop = &WinnerBackdrop::Create(*_mainCamera, _winner->GetObject(), _stadiumCamera->lens.fieldOfView);
  // Comes last, so the new view and the backdrop are already set up when the result is announced.
  if (_onVictoryAnimationComplete) _onVictoryAnimationComplete();
}

}  // namespace presentation
