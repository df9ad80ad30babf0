#pragma once

#include "engine/core/vector.h"
#include "match/model/camera_mode.h"
#include "match/simulation/config/court_sides.h"

namespace core {
class Transform;
}
namespace render {
class Camera;
}

namespace presentation {

// The match camera, as the match's systems steer it.
class IGameplayCamera {
 public:
  virtual ~IGameplayCamera() = default;

  virtual render::Camera& Camera() const = 0;
  virtual match::CameraMode Mode() const = 0;
  virtual void SetMode(match::CameraMode mode) = 0;
  virtual core::Vector3 LookAt() const = 0;
  virtual void SetLookAt(core::Vector3 point) = 0;
  virtual core::Vector3 Follow() const = 0;
  virtual void SetFollow(core::Vector3 point) = 0;
  virtual void Cut() = 0;  // the camera moves to its new place at once

  // Changes to the view of a player on the other half.
  virtual void ResetSide(match::CourtSide courtSide, match::HalfCourtSide halfCourtSide) = 0;
  virtual void SetServingInterestPoints(match::CourtSide courtSide, match::HalfCourtSide halfCourtSide) = 0;

  // StartTracking follows a ball that would otherwise leave the picture. StartRelaxing eases back from that,
  // while the normalized time goes from 0 to 1.
  virtual void StartTracking(core::Transform& target) = 0;
  virtual void StartRelaxing() = 0;
  virtual void SetRelaxingNormalizedTime(float time) = 0;

  virtual void SetPlayerTransform(core::Transform& transform) = 0;
  virtual void SetOpponentTransform(core::Transform& transform) = 0;
};

}  // namespace presentation
