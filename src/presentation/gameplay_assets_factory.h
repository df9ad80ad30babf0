#pragma once

#include "engine/core/object.h"
#include "engine/core/ref.h"
#include "match/model/stroke_type.h"

namespace assets {
enum class Surface : uint8_t;
}
namespace core {
class SceneObject;
}
namespace match {
class RudaraCourtProperties;
}
namespace render {
class ParticleSystem;
}

namespace presentation {

class BallShade;
class BallSpeedVisual;
class CameraImpulseSource;
class CharacterGameplayVisual;
class CountdownTimerView;
class ExclamationMark;
class FakeMovementInputVisual;
class GameplayCamera;
class GameplayShortLivedMessageViewController;
class GroundTargetVisual;
class OfficialReviewCameraView;
class InputSpeedMeter;
class LagIconView;
class MovementInputFeedbackVisual;
class MovementLineVisual;
class NetHit;
class OfficialReviewCamera;
class RandomPolarNetVisual;
class RefereeMessageView;
class RudaraCourtInterestPointsFactory;
class SignatureMoveCourtHighlightArea;
class StringSkillIndicatorView;
class StrokeTypeIndicatorView;
class SwipeHelper;
class SwipeSpeedBar;
class SwipeTrailLineColor;
struct SwipeTrailWrapper;
class TargetHitVisual;
class TrajectoryVisual;

// Creates the objects that show a match, new ones with each call. Each function is defined in the source file
// of what it creates.
class GameplayAssetsFactory : public core::Object {
 public:
  // The court
  core::SceneObject& CreatePhysicalGround() const;
  core::SceneObject& CreatePhysicalNet(const match::RudaraCourtProperties& court) const;
  SignatureMoveCourtHighlightArea& CreateSignatureMoveCourtHighlights() const;
  core::SceneObject& CreateServeAreaGlow() const;

  // Cameras
  std::shared_ptr<RudaraCourtInterestPointsFactory> CreateInterestPointsFactory() const;
  GameplayCamera& CreateCamera() const;
  CameraImpulseSource& CreateImpulseSource() const;
  OfficialReviewCamera& CreateReviewCamera(assets::Surface surface = {}) const;
  OfficialReviewCameraView& CreateReviewCameraView(assets::Surface surface = {}) const;

  // The ball
  core::SceneObject& CreateBallVisual() const;
  core::SceneObject& CreateBallPhysics() const;
  std::vector<core::Ref<BallShade>> CreateBallShades() const;
  TrajectoryVisual& CreateTrajectoryVisual() const;
  BallSpeedVisual& CreateBallSpeedVisual() const;
  NetHit& CreateNetHitVisual() const;

  // Aiming
  RandomPolarNetVisual& CreateLocalRandomPolarNetVisual() const;
  RandomPolarNetVisual& CreateRemoteRandomPolarNetVisual() const;
  ExclamationMark& CreateExclamationMarkVisual() const;
  GroundTargetVisual& CreateGroundTarget() const;
  TargetHitVisual& CreateTargetHitVisual() const;

  // Swipes and taps
  SwipeTrailLineColor& CreateSwipeLineTrailColor() const;
  std::shared_ptr<SwipeTrailWrapper> CreateSwipeLineTrail() const;
  SwipeSpeedBar& CreateSwipeSpeedBar() const;
  InputSpeedMeter& CreateInputSpeedMeter() const;
  LagIconView& CreateLagIconView() const;
  SwipeHelper& CreateSwipeToServe() const;
  core::SceneObject& CreateTapToMove() const;
  MovementLineVisual& CreateVisualInputPosition() const;
  MovementInputFeedbackVisual& CreateVisualMoveInputFeedback() const;
  FakeMovementInputVisual& CreateVisualFakeInputPosition() const;

  // Over the picture
  CountdownTimerView& CreateCountdownView() const;
  RefereeMessageView& CreateRefereeMessageView() const;
  StrokeTypeIndicatorView& CreateStrokeTypeIndicatorView() const;
  StringSkillIndicatorView& CreateStringSkillIndicatorView() const;
  std::shared_ptr<GameplayShortLivedMessageViewController> CreateShortLivedMessage() const;

  // Players
  core::SceneObject& CreateServerIndicator() const;
  core::SceneObject& CreateLowStamina() const;
  void AddEnergyDrinkEffects(CharacterGameplayVisual& player) const;  // visible once the player drinks

  // Creates the splash of a stroke, not playing yet. The strongest strokes may have an effect of their own,
  // by name.
  render::ParticleSystem& CreateHitsplashEffect(match::StrokeType type,
                                                std::string_view customStrongHitName) const;
};

}  // namespace presentation
