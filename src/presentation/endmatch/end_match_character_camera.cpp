/*
 * Builds and runs the camera that circles a celebrating winner. Create hangs an inactive object
 * below the character's model, with a pivot that carries the camera and a target for it to look
 * at. Activating the object starts a ceremony timeline that swings the pivot, plays the
 * celebration and lets the target follow the hips. Meanwhile LateUpdate turns the model to the
 * audience, and Solve can move the racket to the left hand. SetBindings must run before
 * activation, so that the racket's socket is known, and OnDisable puts racket and model back.
 */
#include "presentation/endmatch/end_match_character_camera.h"

#include "engine/animation/animator.h"
#include "engine/animation/timeline.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/render/rig/virtual_camera.h"
#include "presentation/characters/character_gameplay_visual.h"
#include "presentation/endmatch/end_match_character_timeline_handler.h"

namespace presentation {

using core::Quaternion;
using core::SceneObject;
using core::Transform;
using core::Vector3;

namespace {

constexpr const char* kRacketSocket = "R_Prop_JNT";
constexpr Vector3 kBody{0, 1.15f, 0};  // the point that the camera looks at

// Starts the final celebration when its clip begins. Old animator parameters are cleared first, or
// they could compete with the new ones. The proud variant is for the opponent, and is fixed at
// construction.
struct Celebrate : animation::TimelineAction {
  Celebrate(CharacterGameplayVisual& visual, const EndMatchCharacterCamera& camera)
      : visual(&visual), isProud(camera.isOpponent) {}
  void OnEnter() override {
    if (!visual) return;
    visual->ResetAnimatorParameters();
    visual->SetProud(isProud);
    visual->SetCelebrationFinal(true);
  }
  core::Ref<CharacterGameplayVisual> visual;
  const bool isProud;
};

// Lets the look-at target follow the hips for the length of the clip. Leaving and stopping both
// release it, so a timeline that is broken off doesn't leave the constraint on.
struct Follow : animation::TimelineAction {
  explicit Follow(EndMatchCharacterTimelineHandler& handler) : handler(&handler) {}
  void Toggle(bool value) const {
    if (handler) handler->ToggleConstraint(value);
  }
  void OnEnter() override { Toggle(true); }
  void OnLeave(bool) override { Toggle(false); }
  void OnStop() override { Toggle(false); }
  core::Ref<EndMatchCharacterTimelineHandler> handler;
};

// The clips are created later from references to the character, the camera and the handler, so
// these must outlive the asset. The swing checks its own references on each step.
std::shared_ptr<const animation::TimelineAsset> Ceremony(CharacterGameplayVisual& visual,
                                                         const EndMatchCharacterCamera& camera,
                                                         const assets::VictoryCamera& way, Transform& pivot,
                                                         Transform& target,
                                                         EndMatchCharacterTimelineHandler& handler) {
  constexpr double seconds = EndMatchCharacterCamera::Seconds;
  const auto swing = [way, pivot = core::Ref<Transform>(&pivot),
                      target = core::Ref<Transform>(&target)](float progress) {
    if (!pivot || !target) return;
    // Starts each step from the fixed point, wherever the target was moved before.
    target->SetLocalPosition(kBody);
    const float share = core::SmoothStep(0, 1, progress);
    pivot->SetLocalRotation(Quaternion::Euler(0, core::Lerp(way.FromYaw, way.ToYaw, share), 0));
    // Scaling the pivot shrinks the camera's whole offset, height included. With a Closeness of
    // 0.8, a camera 5 m away ends 4 m away.
    pivot->SetLocalScale(Vector3::One * core::Lerp(1, way.Closeness, share));
  };
  const animation::TimelineClip celebrate{.duration = seconds,
                                          .create = [&visual, &camera](animation::Timeline&, core::Object*) {
                                            return std::make_unique<Celebrate>(visual, camera);
                                          }};
  const animation::TimelineClip follow{.duration = seconds,
                                       .create = [&handler](animation::Timeline&, core::Object*) {
                                         return std::make_unique<Follow>(handler);
                                       }};
  auto asset = std::make_shared<animation::TimelineAsset>();
  asset->name = "Ceremony";
  asset->duration = seconds + 0.05;  // so that the clips have ended when the timeline holds its last moment
  asset->tracks = {{.name = "Camera", .clips = {animation::TimelineClip::Progress(0, seconds, swing)}},
                   {.name = "Character", .clips = {celebrate}},
                   {.name = "Follow", .clips = {follow}}};
  return asset;
}

}  // namespace

EndMatchCharacterCamera& EndMatchCharacterCamera::Create(CharacterGameplayVisual& visual, Vector3 audience,
                                                         const assets::VictoryCamera& way) {
  Transform& rig = visual.Animator().GetTransform();
  SceneObject& object = SceneObject::Create("VictoryCamera", &rig);
  // Inactive while it is put together, so OnEnable can't run before the model and the audience are
  // known.
  object.SetActive(false);
  auto& camera = object.Add<EndMatchCharacterCamera>();
  camera._rig = &rig;
  camera._audience = audience;

  Transform& pivot = SceneObject::Create("Pivot", &object.GetTransform()).GetTransform();
  Transform& target = SceneObject::Create("LookAt", &object.GetTransform()).GetTransform();
  target.SetLocalPosition(kBody);
  auto& handler = object.Add<EndMatchCharacterTimelineHandler>();
  handler.constraint = &target.GetObject().Add<animation::ParentConstraint>();
  // The hips carry the movement of the body, so the camera keeps looking at a winner who jumps or
  // crouches.
  handler.constraint->AddSource(*visual.Animator().bones[size_t(animation::HumanBone::Hips)]);
  // Off until the follow clip begins; until then the target rests at its fixed point.
  handler.ToggleConstraint(false);
  SceneObject& first = SceneObject::Create("FirstCamera", &pivot);
  first.GetTransform().SetLocalPosition({0, way.Height, way.Distance});
  auto& virtualCamera = first.Add<render::VirtualCamera>();
  virtualCamera.priority = -10;  // never shown: EndMatchCamera has a camera of its own at this place
  virtualCamera.lookAt = &target;
  virtualCamera.lens.fieldOfView = way.FieldOfView;
  camera._firstCamera = &virtualCamera;

  auto& timeline =
      object.Add<animation::Timeline>(Ceremony(visual, camera, way, pivot, target, handler), true);
  timeline.atEnd = animation::Timeline::AtEnd::Hold;
  camera._playableDirector = &timeline;
  // Registers the camera with the character, from whom EndMatchCamera obtains it.
  visual.SetVictoryCamera(&camera);
  return camera;
}

// Near the net, the camera looks over it. Otherwise the tape would fill half of the picture.
Vector3 EndMatchCharacterCamera::CameraPosition() const {
  constexpr float beside = 2.3f, over = 2.2f;  // metres
  Vector3 eye = _firstCamera->GetTransform().LocalPosition();
  const float away = 0.79f * eye.z;  // the distance once the camera has come closer
  // The net stands at z = 0, and the sum is roughly where the camera ends up. With the audience at
  // positive z and eye.z = 5, away is 3.95: a character at z = -3 puts the camera at 0.95, inside
  // 2.3, so it rises to at least 2.2. At z = -11 it ends at -7.05 and keeps its height.
  if (std::abs(_rig->Position().z + away * core::Sign(_audience.z)) < beside) eye.y = std::max(eye.y, over);
  return eye;
}

float EndMatchCharacterCamera::PlayableAnimationDuration() const {
  return float(_playableDirector->Duration());
}

// Stores the socket's present local pose as the one to return to, so it must not be called while
// the racket is in the left hand. The first joint of that name counts.
void EndMatchCharacterCamera::SetBindings(const animation::Animator& animator) {
  for (SceneObject* joint : animator.GetObject().Tree()) {
    if (joint->name != kRacketSocket) continue;
    _racketSocket = &joint->GetTransform();
    _racketSocketLocalPosition = _racketSocket->LocalPosition();
    _racketSocketLocalRotation = _racketSocket->LocalRotation();
    break;
  }
  _leftHand = animator.bones[size_t(animation::HumanBone::LeftHand)];
}

// At the far end, the character turns a little aside, or the scoreboard would stand right behind them.
void EndMatchCharacterCamera::OnEnable() {
  Constraint::OnEnable();
  Vector3 there = _audience;
  // A negative product means the character stands on the half away from the audience. They turn
  // towards the middle of the court: at x = -2 with an audience of (0, 0, 1), by about 31 degrees
  // to positive x.
  if (_rig && Dot(_rig->Position(), _audience) < 0) there.x = _rig->Position().x < 0 ? 0.6f : -0.6f;
  _towardsAudience = Quaternion::LookRotation(there);
  // Starts from the present rotation, so the turn is gradual and not a jump.
  if (_rig) _facing = _rig->Rotation();
}

void EndMatchCharacterCamera::OnDisable() {
  // Done here because Solve can't put the racket back once the component is disabled.
  RestoreRacket();
  // Without its own rotation, the model faces the way its parent does again.
  if (_rig) _rig->SetLocalRotation({});
  Constraint::OnDisable();
}

// Keeps the winner turned to the audience. The match's systems still turn the character towards the ball, and
// abruptly when it flies past.
void EndMatchCharacterCamera::LateUpdate() {
  constexpr float degreesPerSecond = 540;
  if (!_rig) return;
  // Continues from the stored facing and not from the model's rotation, which others may have
  // changed since the last frame. A half turn takes a third of a second.
  _facing = RotateTowards(_facing, _towardsAudience, degreesPerSecond * core::Time::Delta());
  _rig->SetRotation(_facing);
}

// Decides anew each time, so the racket returns to its socket as soon as the timeline stops
// playing or the option is cleared.
void EndMatchCharacterCamera::Solve() {
  if (racketInLeftHand && _racketSocket && _leftHand && _playableDirector->IsPlaying())
    MoveRacket();
  else
    RestoreRacket();
}

void EndMatchCharacterCamera::MoveRacket() {
  _holdingRacketInLeftHand = true;
  // The hand moves with the animation, so the place in its space is converted to the world on
  // every call.
  _racketSocket->SetPosition(_leftHand->ToWorld(leftHandRacketPosition));
  _racketSocket->SetRotation(_leftHand->Rotation() * leftHandRacketRotation);
}

void EndMatchCharacterCamera::RestoreRacket() {
  // Solve calls this repeatedly, but the flag lets the pose be restored once per move. Otherwise
  // the stored pose would keep overwriting the socket's animation.
  if (!std::exchange(_holdingRacketInLeftHand, false) || !_racketSocket) return;
  _racketSocket->SetLocalPosition(_racketSocketLocalPosition);
  _racketSocket->SetLocalRotation(_racketSocketLocalRotation);
}

}  // namespace presentation
