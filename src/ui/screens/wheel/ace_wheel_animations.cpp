/*
 * Plays the wheel's show from the intro to the prize as a chain of tweens and animation events.
 * Setup runs the intro and the countdown, then IntroRotationCompleted is raised and the scene
 * waits for StartServe. From there the character's events carry it on: OnBallServe tosses the ball
 * and OnServeHit sends it to the stop button. The spin result arrives on its own, so both the hit
 * and the result call StopWheelIfKnown, which acts once it has the two. Every rotation of the
 * wheel goes through Turn, which keeps _angle for the next one to start from.
 */
#include "ui/screens/wheel/ace_wheel_animations.h"

#include "engine/animation/animator.h"
#include "engine/core/time.h"
#include "engine/core/tween.h"
#include "engine/render/camera.h"
#include "engine/render/effects.h"
#include "engine/render/particles.h"
#include "engine/render/renderer.h"
#include "engine/ui/canvas.h"
#include "presentation/ball/ball_hit_splash_visual.h"
#include "presentation/characters/character_customization.h"
#include "presentation/characters/character_event_animation_broadcast.h"
#include "presentation/effects/emission_points.h"
#include "presentation/effects/procedural_particles.h"

namespace ui {

using core::Color;
using core::Ease;
using core::Quaternion;
using core::SceneObject;
using core::Sequence;
using core::Tween;
using core::Vector3;

namespace {

constexpr float kIntroDuration = 2, kIntroRotation = 90;              // degrees in that time
// The speed-up starts 2 s into the countdown and takes 1.2 s, so it ends at 3.2 s, shortly after
// the swipe is enabled at 3 s.
constexpr float kCountdown = 3, kSpeedUpAt = 2;                       // seconds from the countdown's start
constexpr float kIntroToLoopDuration = 1.2f, kSecondsPerLoop = 0.8f;  // for one turn each
constexpr int32_t kNumberOfRotationsBeforeStopping = 3;
constexpr float kSecondsBeforeStopping = 4, kSecondsUntilShowPrize = 1.5f, kWheelRotationDuration = 4;

constexpr Vector3 kFarEye{0, 11.5f, -18}, kNearEye{0, 6.75f, -10.5f};
constexpr float kFarPitch = 24, kNearPitch = 20, kHitPitch = 21;
constexpr float kFieldOfView = 60;
constexpr Color kButton{1, 0.16f, 0.16f}, kHitButton{1, 0.39f, 0}, kRedButton{1, 0, 0},
    kDeadButton{0.45f, 0, 0};

Tween& TweenColor(render::MeshRenderer& thing, Color to, float seconds) {
  return Tween::Run(
      thing, seconds,
      [&material = thing.OwnMaterial(), to, from = std::optional<Color>()](float progress) mutable {
        // Read at the first step, not when the tween is made. The tweens of a sequence are all
        // made at once, so this lets each one start from the colour that the one before has left.
        if (!from) from = material.GetColor("_Color");
        material.SetColor("_Color", Lerp(*from, to, progress));
      });
}

Tween& TweenHeight(core::Transform& ball, float to, float seconds) {
  const Vector3 at = ball.LocalPosition();
  return core::TweenLocalPosition(ball, {at.x, to, at.z}, seconds);
}

}  // namespace

AceWheelAnimations& AceWheelAnimations::Create(const WheelLook& look, const assets::Look& server) {
  const WheelStage stage = WheelStage::Build(look, server);
  auto& animations = stage.Root->Add<AceWheelAnimations>();
  animations._stage = stage;
  core::Transform& eye = stage.Camera->GetTransform();
  eye.SetLocalPosition(kFarEye);
  eye.SetLocalRotation(Quaternion::Euler(kFarPitch, 0, 0));
  stage.Camera->fieldOfView = kFieldOfView;
  stage.FreeBall->GetTransform().SetLocalPosition(WheelStage::Ball);
  stage.FreeBall->SetActive(false);
  stage.ButtonGlow->GetObject().SetActive(false);
  stage.StopButton->OwnMaterial().SetColor("_Color", kButton);
  return animations;
}

void AceWheelAnimations::OnDestroy() {
  _audio.StopSpinStartLoop(GetObject());
  _audio.StopSpinSpeedUpLoop(GetObject());
  if (_stage.Face) _stage.Face->GetObject().GetInParents<Canvas>()->GetObject().Destroy();
}

// The two groups of bulbs light up alternately.
void AceWheelAnimations::Update() {
  const int beat = int(core::Time::Now() * 3);
  for (size_t i = 0; i < _stage.Bulbs.size(); ++i) {
    // At 0.5 s the beat is 1, so bulb 0 gets full light and bulb 1 gets 0.8. A third of a second
    // later they swap.
    const float light = (beat + int(i)) % 2 ? 1 : 0.8f;
    _stage.Bulbs[i]->OwnMaterial().SetColor("_Color", {light, light, light});
  }
}

void AceWheelAnimations::Setup() {
  auto& events = *_stage.Character->EventAnimationBroadcast;
  events.OnFootstep.Add<&AceWheelAnimations::OnServeHit>(this);
  events.OnBallServe.Add<&AceWheelAnimations::OnBallServe>(this);
  WheelIntroRotation();
}

void AceWheelAnimations::Turn(float from, float degrees, float seconds,
                              const std::function<void(Tween&)>& shape) {
  // Two running turns would both write _angle and the wheel would jitter between them, so the old
  // one is killed first.
  if (_turning) _turning->Kill();
  Tween& turning = Tween::Run(*this, seconds, [this, from, degrees](float progress) {
    _angle = from + degrees * progress;
    _stage.Turning->SetLocalRotation(Quaternion::Euler(0, 0, _angle));
  });
  shape(turning);
  _turning = &turning;
}

// Linear keeps the speed even where one round meets the next. Incremental goes on from the end of
// the last round; starting over would make the intro's 90 degree turn snap back each time.
static void ForEver(Tween& tween) { tween.Eased(Ease::Linear).Looped(-1, Tween::Loop::Incremental); }

Tween& AceWheelAnimations::Zoom(float fieldOfView, float seconds) {
  // The new zoom starts from the current field of view, so cutting off a running one causes no
  // jump.
  if (_zooming) _zooming->Kill();
  Tween& zooming = core::TweenTo(*_stage.Camera, _stage.Camera->fieldOfView, fieldOfView, seconds);
  _zooming = &zooming;
  return zooming;
}

void AceWheelAnimations::WheelIntroRotation() {
  _audio.PlayInitialFanfare(GetObject());
  core::Transform& eye = _stage.Camera->GetTransform();
  // The countdown begins when the camera has arrived, at 2 s. The wheel speeds up at 4 s and the
  // swipe is enabled at 5 s. Until then the intro's turn keeps looping at 45 degrees per second.
  core::TweenLocalPosition(eye, kNearEye, kIntroDuration).OnEnd([this] {
    Sequence::Create(*this)
        .Call([this] { PlayCountdown(); })
        .Wait(kSpeedUpAt)
        .Call([this] { WheelLoopRotation(); })
        .Wait(kCountdown - kSpeedUpAt)
        .Call([this] { EnableSwipe(); });
  });
  core::TweenLocalRotation(eye, Quaternion::Euler(kNearPitch, 0, 0), kIntroDuration)
      .Delayed(0.55f)
      .Eased(Ease::InOutCubic);
  Turn(_angle, kIntroRotation, kIntroDuration, ForEver);
  _audio.PlaySpinStartLoop(GetObject());
}

void AceWheelAnimations::PlayCountdown() {
  _audio.PlayCountdown(GetObject());
  Sequence& counting = Sequence::Create(*this);
  for (int32_t left = int32_t(kCountdown); left > 0; --left)
    counting.Call([this, left] { Counted(left); }).Wait(1);
}

void AceWheelAnimations::WheelLoopRotation() {
  _audio.StopSpinStartLoop(GetObject());
  _audio.PlaySpinSpeedUpLoop(GetObject());
  Turn(_angle, 360, kIntroToLoopDuration, [this](Tween& tween) {
    tween.Eased(Ease::InQuad).OnEnd([this] { Turn(_angle, 360, kSecondsPerLoop, ForEver); });
  });
}

// Only tells the listeners. The wheel keeps turning until StartServe is called and the serve has
// played out.
void AceWheelAnimations::EnableSwipe() { IntroRotationCompleted(); }

void AceWheelAnimations::StartServe() {
  _stage.Character->Animator->SetTrigger("Service_Prepare");
  Zoom(46, 0.75f);
}

void AceWheelAnimations::OnBallServe() {
  _stage.HeldBall->SetActive(false);
  _stage.FreeBall->SetActive(true);
  // The ball slows down towards the top and gathers speed as it falls, like a real toss.
  // ServeCompleted is raised at the end of the fall, 0.8 s after the throw.
  TweenHeight(_stage.FreeBall->GetTransform(), 3.5f, 0.3f).Eased(Ease::OutCirc).OnEnd([this] {
    // Zooms in and looks a little down, so that the player's head and shoulders stay in the picture.
    Zoom(36, 0.5f).Eased(Ease::InCirc);
    core::TweenLocalRotation(_stage.Camera->GetTransform(), Quaternion::Euler(kHitPitch, 0, 0), 0.5f)
        .Eased(Ease::InCirc);
    TweenHeight(_stage.FreeBall->GetTransform(), 0.7f, 0.5f).Eased(Ease::InCirc).OnEnd([this] {
      ServeCompleted();
    });
  });
}

// The racket hits the ball at the serve's first footstep. Later footsteps are ignored.
void AceWheelAnimations::OnServeHit() {
  _stage.Character->EventAnimationBroadcast->OnFootstep.Remove<&AceWheelAnimations::OnServeHit>(this);
  constexpr Vector3 button = WheelStage::Button;
  core::TweenLocalPosition(_stage.FreeBall->GetTransform(), button, 0.25f)
      .Eased(Ease::InOutSine)
      .OnEnd([this] { OnBallHit(); });
}

void AceWheelAnimations::OnBallHit() {
  GlowStopButton();
  ShakeCamera();
  Zoom(40, 2.5f);
  _stage.FreeBall->SetActive(false);
  _stage.BallSplash->PlayHit();
  AnimateStopButtonColor();
  // Has to be set before the call below, which checks it. If the result isn't there yet, the wheel
  // spins on until it arrives.
  _ballHitButton = true;
  StopWheelIfKnown();
}

void AceWheelAnimations::GlowStopButton() {
  _audio.PlayStopButton(GetObject());
  render::MeshRenderer& glow = *_stage.ButtonGlow;
  glow.GetObject().SetActive(true);
  core::TweenLocalScale(glow.GetTransform(), Vector3::One * 10, 0.33f);
  glow.OwnMaterial().SetColor("_Color", theme::PaleGold);
  // The pale gold set above is where the first tween starts. The glow has faded to zero alpha
  // after 0.59 s, so hiding it then isn't noticed.
  Sequence::Create(glow)
      .Append(TweenColor(glow, Color{1, 0.5f, 0.1f, 0.8f}, 0.33f))
      .Append(TweenColor(glow, Color{1, 0.3f, 0, 0}, 0.26f))
      .Call([&glow] { glow.GetObject().SetActive(false); });
}

void AceWheelAnimations::ShakeCamera() {
  constexpr float seconds = 0.5f;
  constexpr Vector3 strength{0.25f, 0.3f, 0.5f};
  // The camera's own transform is moved by other tweens, so the shake goes to its parent and adds
  // to them.
  core::Transform& shaken = *_stage.Camera->GetTransform().Parent();
  Tween::Run(shaken, seconds, [&shaken](float t) {
    const auto swing = [t](float times) { return (1 - t) * std::sin(2 * core::kPi * times * t); };
    // The swing fades with 1 - t, so the parent ends at exactly zero, where it is taken to rest.
    // At t = 0.05, for example, x is 0.25 * 0.95 * sin(90°), about 0.24.
    shaken.SetLocalPosition(Scale(strength, {swing(5), swing(6), swing(4)}));
  }).Eased(Ease::Linear);
}

void AceWheelAnimations::AnimateStopButtonColor() {
  constexpr float flash = 0.04f, red = 0.25f;
  render::MeshRenderer& button = *_stage.StopButton;
  // The parts add up to 4 s, as long as the wheel takes to stop: 0.04 + 0.25 + 3.71. They start at
  // the hit, so the button and the wheel finish together only if the result is known by then.
  Sequence::Create(button)
      .Append(TweenColor(button, kHitButton, flash))
      .Append(TweenColor(button, kRedButton, red))
      .Append(TweenColor(button, kDeadButton, kWheelRotationDuration - flash - red).Eased(Ease::InQuad));
}

void AceWheelAnimations::OnReceiveSpinResultFromBackend(int32_t wedgeIndex, bool isJackpot) {
  _result = Result{wedgeIndex, isJackpot};
  StopWheelIfKnown();
}

void AceWheelAnimations::StopWheelIfKnown() {
  if (!_ballHitButton || !_result) return;
  _audio.StopSpinSpeedUpLoop(GetObject());
  _audio.PlayStopSpinOnPrize(GetObject());
  // An _angle of 810 becomes 90, which looks the same. For wedge 0 the target is 3 * 360 = 1080,
  // so the wheel turns 990 degrees in 4 s. OutQuad starts at twice the average speed, here 495
  // degrees per second, close to the loop's 450. As the start is below 360, more than two full
  // turns are left for any wedge.
  const float from = core::Repeat(_angle, 360);
  const float to =
      float(_result->WedgeIndex) * WheelFace::WedgeAngle + kNumberOfRotationsBeforeStopping * 360;
  Turn(from, to - from, kSecondsBeforeStopping, [this, isJackpot = _result->IsJackpot](Tween& tween) {
    tween.Eased(Ease::OutQuad).OnEnd([this, isJackpot] { OnSpinCompleted(isJackpot); });
  });
}

void AceWheelAnimations::OnSpinCompleted(bool isJackpot) {
  PlayPrizeAnimation(isJackpot);
  isJackpot ? _audio.PlayJackpotPrize(GetObject()) : _audio.PlayRegularPrize(GetObject());
  _stage.Character->Animator->SetTrigger("Celebration");
  Sequence::Create(*this).Wait(kSecondsUntilShowPrize).Call([this] { SpinCompleted(); });
}

void AceWheelAnimations::SprayFromBulbs() {
  SceneObject& object = SceneObject::Create("BulbSparks", &GetTransform());
  auto& sparks = object.Add<render::ParticleSystem>();
  sparks.SetSharedMaterial(render::AdditiveGlow());
  sparks.rate = 14;
  sparks.shape = render::ParticleSettings::Shape::Sphere;
  sparks.lifetime = {0.4f, 0.9f};
  sparks.speed = {0.8f, 2.2f};
  sparks.size = {0.08f, 0.2f};
  sparks.gravity = 3;
  sparks.color = theme::PaleGold;
  sparks.otherColor = theme::Tone::Orange.light;
  sparks.colorOverLife = core::Gradient({}, {{0, 1}, {1, 0}});
  auto& emission = object.Add<presentation::ParticleSystemEmissionPoints>();
  constexpr int bulbs = 14;  // sparks come from every second bulb
  for (int i = 0; i < bulbs; ++i) {
    core::Transform& bulb = SceneObject::Create("Bulb", &object.GetTransform()).GetTransform();
    // Measured clockwise from the top. A step spans two bulbs, so the quarter step added here is
    // half the distance between neighbours: the first point lies at about 6.4 degrees and the next
    // at 32.1.
    const float turn = 2 * core::kPi * (float(i) + 0.25f) / bulbs;
    bulb.SetLocalPosition(WheelStage::Center +
                          Vector3{std::sin(turn), std::cos(turn), 0} * WheelStage::Radius +
                          Vector3{0, 0, -0.3f});
    emission.points.push_back(&bulb);
  }
  // The points go after 1.5 s, the same wait after which OnSpinCompleted raises SpinCompleted.
  Sequence::Create(object).Wait(kSecondsUntilShowPrize).Call([&emission] { emission.points.clear(); });
}

// Confetti and sparks out of the wheel; more of both for the jackpot.
void AceWheelAnimations::PlayPrizeAnimation(bool isJackpot) {
  // A regular prize makes two bursts with 280 particles in all. The jackpot adds four more with
  // 1000, mirrored on both sides of the wheel, besides the sparks from the bulbs.
  const auto burst = [&](Vector3 at, const auto& material, int32_t count, float size, float grain) {
    SceneObject& object = SceneObject::Create("Prize", &GetTransform());
    object.GetTransform().SetLocalPosition(at);
    auto& particles = object.Add<presentation::RadialParticles>();
    particles.material = material;
    particles.castShadows = false;
    particles.count = count;
    particles.size = size;
    particles.particleSize = grain;
    particles.duration = 2.4f;
    particles.randomizeOnStart = true;
  };
  using presentation::ProceduralParticles;
  const Vector3 top = WheelStage::Center + Vector3{0, WheelStage::Radius, -0.5f};
  burst(top, ProceduralParticles::Sparks(), 120, 4, 0.2f);
  burst(top, ProceduralParticles::Confetti(), 160, 5, 0.12f);
  if (!isJackpot) return;
  SprayFromBulbs();
  for (const float side : {-1.6f, 1.6f}) {
    burst({side, 2.6f, -1}, ProceduralParticles::Sparks(), 200, 5, 0.26f);
    burst({side, 4.4f, -1}, ProceduralParticles::Confetti(), 300, 6, 0.14f);
  }
}

}  // namespace ui
