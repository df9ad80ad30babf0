#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/color.h"
#include "presentation/camera/i_gameplay_camera.h"

namespace configuration {
class IRuntimeConfiguration;
}

namespace physics {
class BoxCollider;
}
namespace render {
class CameraVolume;
}

namespace presentation {

class CourtInterestPointsHolder;
class GameplayVirtualCamera;
class RudaraCourtInterestPointsFactory;

// Shows the match from behind the local player: one view while they serve, another for the rally. A third,
// never shown, measures how much of the court the picture holds.
class GameplayCamera : public core::Behaviour, public IGameplayCamera {
 public:
  // Shows beyond the end of the arena, in wide windows. The stands have the same colour.
  static constexpr core::Color Background{0.1f, 0.17f, 0.36f};

  void SetInterestPointsFactory(std::shared_ptr<RudaraCourtInterestPointsFactory> factory);
  void SetAttributes(const configuration::IRuntimeConfiguration& configuration);  // of the rally's view
  // Call once the side is known, before the players are set.
  void Setup(match::CourtSide courtSide, match::HalfCourtSide halfCourtSide);
  void UpdateCamera();

  render::Camera& Camera() const override;
  // Shows the court through another camera for a while. Null returns to this one.
  void SetOverrideCamera(render::Camera* other);
  render::Camera& ShownCamera() const;
  match::CameraMode Mode() const override { return _mode; }
  void SetMode(match::CameraMode mode) override;
  core::Vector3 LookAt() const override;
  void SetLookAt(core::Vector3 point) override;
  core::Vector3 Follow() const override;
  void SetFollow(core::Vector3 point) override;
  void Cut() override;
  void ResetSide(match::CourtSide courtSide, match::HalfCourtSide halfCourtSide) override;
  void SetServingInterestPoints(match::CourtSide courtSide, match::HalfCourtSide halfCourtSide) override;
  void StartTracking(core::Transform& target) override;
  void StartRelaxing() override;
  void SetRelaxingNormalizedTime(float time) override;
  void SetPlayerTransform(core::Transform& transform) override;
  void SetOpponentTransform(core::Transform& transform) override;

  GameplayVirtualCamera& ServingCamera() const { return *_servingCamera; }
  GameplayVirtualCamera& RallyCamera() const { return *_rallyCamera; }

 protected:
  void Awake() override;
  void Start() override { UpdateCameraMode(); }
  void Update() override { UpdateCamera(); }

 private:
  void UpdateEffects();
  void UpdateCameraMode();
  void CreateFramingCamera();
  void SetCourtInterestPoints();
  void SetConfiner(match::HalfCourtSide halfCourtSide);
  void SetCameraCollider(core::Vector3 point);

  core::Ref<render::Camera> _camera, _other;
  core::Ref<core::Transform> _followTransform, _lookAtTransform;
  core::Ref<GameplayVirtualCamera> _servingCamera, _rallyCamera, _framingCamera;
  core::Ref<physics::BoxCollider> _cameraTriggerCollider;      // fills the view as far as the player
  std::array<core::Ref<render::CameraVolume>, 2> _halfCourts;  // by half: where the camera may be
  std::shared_ptr<RudaraCourtInterestPointsFactory> _interestPointsFactory;
  core::Ref<CourtInterestPointsHolder> _rallyPointsHolder, _servingPointsHolder;
  match::CameraMode _mode = match::CameraMode::DisabledCamera;
  int _virtualCameraPriority = 0;  // the highest handed out so far
};

}  // namespace presentation
