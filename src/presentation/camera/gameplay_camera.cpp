/*
 * Builds and runs the camera rig of a match. Three virtual cameras share one follow point: a
 * serving and a rally view, which compete by priority, and a framing view that only measures.
 * Awake creates the objects, then Setup needs the interest points factory and fills the target
 * groups, and only after that can players be added or sides be reset. In play, callers move the
 * follow and look-at points and choose a mode, and UpdateCamera turns the rig and fits a trigger
 * box to the view.
 */
#include "presentation/camera/gameplay_camera.h"

#include "assets/procedural/court.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/scene_object.h"
#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "engine/render/device.h"
#include "engine/render/rig/camera_bodies.h"
#include "engine/render/rig/camera_brain.h"
#include "engine/render/rig/camera_corrections.h"
#include "foundation/client/quality_wrapper.h"
#include "presentation/camera/camera_extensions.h"
#include "presentation/camera/camera_impulse_source.h"
#include "presentation/camera/court_interest_points.h"
#include "presentation/camera/gameplay_virtual_camera.h"
#include "presentation/gameplay_assets_factory.h"

namespace presentation {

using core::SceneObject;
using core::Vector3;
using match::CameraMode;
using match::HalfCourtSide;

namespace {

constexpr float kReach = 10, kLowest = 1, kHighest = 16, kNearest = 1, kFarthest = 27;  // metres

render::CameraVolume& CreateVolume(core::Transform& parent, HalfCourtSide half) {
  auto& volume = SceneObject::Create("Confiner", &parent).Add<render::CameraVolume>();
  const float side = half == HalfCourtSide::Positive ? 1.f : -1.f;
  const float a = side * kNearest, b = side * kFarthest;
  // On the negative half the nearer bound is the larger number: -1 and -27 have to be put in order
  // as -27 to -1. The box starts 1 m from the middle, so the camera stays on its own half.
  volume.box = core::Bounds::MinMax({-kReach, kLowest, std::min(a, b)}, {kReach, kHighest, std::max(a, b)});
  return volume;
}

}  // namespace

GameplayCamera& GameplayAssetsFactory::CreateCamera() const {
  return SceneObject::Create("GameplayCamera").Add<GameplayCamera>();
}

CameraImpulseSource& GameplayAssetsFactory::CreateImpulseSource() const {
  return SceneObject::Create("CameraImpulseSource").Add<CameraImpulseSource>();
}

std::shared_ptr<RudaraCourtInterestPointsFactory> GameplayAssetsFactory::CreateInterestPointsFactory() const {
  return std::make_shared<RudaraCourtInterestPointsFactory>();
}

// The order matters: UpdateEffects needs _camera, and the virtual cameras need the follow
// transform.
void GameplayCamera::Awake() {
  core::Transform& place = GetTransform();
  SceneObject& eye = SceneObject::Create("MainCamera", &place);
  eye.tag = "MainCamera";
  _camera = &eye.Add<render::Camera>();
  _camera->fieldOfView = 50;
  _camera->backgroundColor = Background;
  // Clears a single bit, so that objects on the review layer don't show in this camera.
  _camera->cullingMask &= ~(1u << assets::ReviewLayer);
  _camera->post.distortion = {.duration = 0.4f, .size = 3, .intensity = 0.1f};
  Own(foundation::QualityWrapper::QualityChanged.Add([this](auto...) { UpdateEffects(); }));
  // The event reports only later changes, so the present level is applied here.
  UpdateEffects();
  eye.Add<render::CameraBrain>();
  _followTransform = &SceneObject::Create("Follow", &place).GetTransform();
  _lookAtTransform = &SceneObject::Create("LookAt", &place).GetTransform();
  _servingCamera = &GameplayVirtualCamera::Create("VirtualServingCamera", place, *_followTransform);
  // The rally camera has no centralizer, which would turn it too far away from balls that are played across.
  _servingCamera->GetObject().Add<GameplayCameraFollowCentralizer>().Follow = _followTransform;
  _rallyCamera = &GameplayVirtualCamera::Create("VirtualRallyCamera", place, *_followTransform);
  CreateFramingCamera();
  // Starting from the higher of the two lets the first chosen view rise above both.
  _virtualCameraPriority = std::max(_servingCamera->Priority(), _rallyCamera->Priority());
  for (const HalfCourtSide half : {HalfCourtSide::Negative, HalfCourtSide::Positive})
    _halfCourts[size_t(half)] = &CreateVolume(place, half);
  // A trigger reports overlaps without pushing anything. SetCameraCollider gives it its size and
  // place.
  auto& trigger = SceneObject::Create("CameraTrigger", &place).Add<physics::BoxCollider>();
  trigger.isTrigger = true;
  _cameraTriggerCollider = &trigger;
}

// Enables bloom at the best quality level, unless the processor draws the picture.
void GameplayCamera::UpdateEffects() {
  constexpr int32_t best = 2;
  const render::Device* device = render::Device::Current();
  _camera->post.bloom = {
      .enabled = device && !device->IsSoftware() && foundation::QualityWrapper::Level() >= best,
      .threshold = 0.8f,
      .softness = 0.3f,
      .blurLevels = 3,
      .bloomIntensity = 0.5f};
  // Draws a ring out of sight, so that the driver is prepared when one is needed.
  if (_camera->post.bloom.enabled) _camera->post.distortion.TriggerDistortion({0, -1000, 0});
}

void GameplayCamera::SetInterestPointsFactory(std::shared_ptr<RudaraCourtInterestPointsFactory> factory) {
  _interestPointsFactory = std::move(factory);
}

void GameplayCamera::SetAttributes(const configuration::IRuntimeConfiguration& configuration) {
  // The framing camera has to share the rally camera's settings, or its measurements wouldn't fit
  // that view. The serving camera keeps its own.
  for (const auto& camera : {_rallyCamera, _framingCamera}) {
    const SceneObject& object = camera->GetObject();
    object.Get<render::Transposer>()->followOffset = {0, configuration.TransposerY(),
                                                      configuration.TransposerZ()};
    auto& framing = *object.Get<render::GroupComposer>();
    framing.framingSize = configuration.FrameSize();
    framing.minimumDistance = configuration.MinCameraDistance();
    framing.maximumDistance = configuration.MaxCameraDistance();
    framing.screenY = configuration.ScreenY();
  }
}

// The groups come first, since points are added to them at the end. The factory must be set by
// now, because it is used without a check.
void GameplayCamera::Setup(match::CourtSide courtSide, HalfCourtSide halfCourtSide) {
  _rallyCamera->SetupTargetGroup(GetTransform());
  _servingCamera->SetupTargetGroup(GetTransform());
  _framingCamera->SetupTargetGroup(GetTransform());
  // The adjuster sits on the framing camera but is given the rally camera's group, which exists
  // only after the calls above.
  _framingCamera->GetObject().Get<GameplayCameraInterestPointsRadiiAdjust>()->TargetCourtInterestGroup =
      _rallyCamera->WholeGroup();
  _rallyPointsHolder =
      &CourtInterestPointsHolder::Create("RallyCourtInterestPoints", GetTransform(),
                                         _interestPointsFactory->GetRallyInterestPoints(halfCourtSide));
  _servingPointsHolder = &CourtInterestPointsHolder::Create(
      "ServeCourtInterestPoints", GetTransform(),
      _interestPointsFactory->GetServingInterestPoints(courtSide, halfCourtSide));
  SetCourtInterestPoints();
  SetConfiner(halfCourtSide);
}

void GameplayCamera::CreateFramingCamera() {
  _framingCamera = &GameplayVirtualCamera::Create("VirtualFramingCamera", GetTransform(), *_followTransform);
  SceneObject& object = _framingCamera->GetObject();
  _framingCamera->SetPriority(-1);                        // never shown
  object.Remove(*object.Get<render::ImpulseListener>());  // shakes don't change what it measures
  object.Add<GameplayCameraInterestPointsRadiiAdjust>();
}

void GameplayCamera::SetCourtInterestPoints() {
  // The framing and the rally camera share one holder, so moving its points changes both views
  // alike.
  _framingCamera->AddCourtInterestPointsToTargetGroup(*_rallyPointsHolder);
  _rallyCamera->AddCourtInterestPointsToTargetGroup(*_rallyPointsHolder);
  _servingCamera->AddCourtInterestPointsToTargetGroup(*_servingPointsHolder);
}

void GameplayCamera::SetConfiner(HalfCourtSide halfCourtSide) {
  // The framing camera is confined too, so that it measures from places the rally camera can
  // reach.
  for (const auto& camera : {_framingCamera, _rallyCamera, _servingCamera})
    camera->SetConfiner(*_halfCourts[size_t(halfCourtSide)]);
}

// Moves the points in the holders that Setup created, so it can't be called before Setup.
void GameplayCamera::ResetSide(match::CourtSide courtSide, HalfCourtSide halfCourtSide) {
  _rallyPointsHolder->UpdatePositions(_interestPointsFactory->GetRallyInterestPoints(halfCourtSide));
  SetServingInterestPoints(courtSide, halfCourtSide);
  SetCourtInterestPoints();
  SetConfiner(halfCourtSide);
}

void GameplayCamera::SetServingInterestPoints(match::CourtSide courtSide, HalfCourtSide halfCourtSide) {
  _servingPointsHolder->UpdatePositions(
      _interestPointsFactory->GetServingInterestPoints(courtSide, halfCourtSide));
}

void GameplayCamera::SetPlayerTransform(core::Transform& transform) {
  for (const auto& camera : {_framingCamera, _rallyCamera, _servingCamera})
    camera->AddPlayerToTargetGroup(transform);
}

void GameplayCamera::SetOpponentTransform(core::Transform& transform) {
  // The serving camera is left out, so its group has no opponent and its picture doesn't depend on
  // where they stand.
  for (const auto& camera : {_framingCamera, _rallyCamera}) camera->AddOpponentToTargetGroup(transform);
}

// Tracking and relaxing concern the rally view only, so the serving view doesn't react to them.
void GameplayCamera::StartTracking(core::Transform& target) { _rallyCamera->StartTracking(target); }
void GameplayCamera::StartRelaxing() { _rallyCamera->StartRelaxing(); }
void GameplayCamera::SetRelaxingNormalizedTime(float time) { _rallyCamera->SetRelaxingNormalizedTime(time); }

render::Camera& GameplayCamera::Camera() const { return *_camera; }
// Passing null gives the picture back to the main camera. Camera() still returns the main one
// meanwhile, so the trigger box goes on following that.
void GameplayCamera::SetOverrideCamera(render::Camera* other) { _other = other; }
render::Camera& GameplayCamera::ShownCamera() const { return _other ? *_other : Camera(); }

Vector3 GameplayCamera::LookAt() const { return _lookAtTransform->Position(); }
void GameplayCamera::SetLookAt(Vector3 point) { _lookAtTransform->SetPosition(point); }
Vector3 GameplayCamera::Follow() const { return _followTransform->Position(); }
void GameplayCamera::SetFollow(Vector3 point) { _followTransform->SetPosition(point); }

void GameplayCamera::Cut() {
  // Inactive objects are searched too, so that a cut also works while the main camera is switched
  // off.
  GetObject().GetInChildren<render::CameraBrain>(core::Including::Inactive)->Cut();
}

void GameplayCamera::SetMode(CameraMode mode) {
  // A disabled component turns any request into DisabledCamera. As that is then stored in _mode,
  // the first real mode after enabling counts as a change and is applied.
  if (!IsEnabled()) mode = CameraMode::DisabledCamera;
  // Repeating the same mode ends here. Otherwise the priorities would climb with each call.
  if (IsEnabled() && mode == _mode) return;
  _mode = mode;
  UpdateCameraMode();
}

// The view chosen last always has the highest priority, whatever was shown before.
void GameplayCamera::UpdateCameraMode() {
  if (_mode == CameraMode::DisabledCamera) {
    // The running priority isn't reset, so the next view chosen still comes out above earlier
    // ones.
    _servingCamera->SetPriority(0);
    _rallyCamera->SetPriority(0);
    return;
  }
  const bool isServing = _mode == CameraMode::ServingCamera;
  // With a running value of 10, serving gets 12 and rally 11, and the value becomes 12. A change
  // to rally then gives it 14 and serving 13. Adding 2 each time is what puts the new view above
  // the old one's 12.
  _servingCamera->SetPriority(_virtualCameraPriority + (isServing ? 2 : 1));
  _rallyCamera->SetPriority(_virtualCameraPriority + (isServing ? 1 : 2));
  _virtualCameraPriority += 2;
}

void GameplayCamera::UpdateCamera() {
  // Turns the follow point towards the look-at point. This leaves its position alone, so Follow()
  // gives the box the same point as before.
  _followTransform->LookAt(_lookAtTransform->Position());
  SetCameraCollider(Follow());
}

// Fits the box between the camera and the given point, so that it covers what stands in the line
// of sight.
void GameplayCamera::SetCameraCollider(Vector3 point) {
  const render::Camera& camera = Camera();
  const core::Transform& eye = camera.GetTransform();
  const Vector3 forward = eye.Forward();
  // This is the distance along the view direction and not the straight line, so a point off to the
  // side doesn't make the box longer.
  const float away = Dot(forward, point - eye.Position());
  const float depth = away - camera.nearPlane;
  // The height of the view at that distance: with an angle of 50 degrees and 20 m, 2 * 20 *
  // tan(25°) is about 18.7 m. The box has this size along its whole length, and so is wider than
  // the view near the eye.
  const float height = 2 * away * std::tan(camera.fieldOfView * core::kDegreesToRadians / 2);
  core::Transform& box = _cameraTriggerCollider->GetTransform();
  // The centre lies halfway between the near plane and the point. With a near plane of 0.5 and a
  // distance of 20, the depth is 19.5 and the centre 10.25 ahead.
  box.SetPosition(eye.Position() + forward * (camera.nearPlane + depth / 2));
  box.SetRotation(core::Quaternion::LookRotation(forward));
  // A point behind the camera gives a negative distance, and a size must not be negative.
  _cameraTriggerCollider->size = {std::abs(height * camera.Aspect()), std::abs(height), std::abs(depth)};
}

}  // namespace presentation
