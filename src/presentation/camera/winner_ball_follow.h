#pragma once

#include "engine/core/curve.h"
#include "engine/render/rig/virtual_camera.h"

namespace presentation {

// Shifts and lifts the camera while the ball is beside or below the picture, such as a winner that passes the
// player, and eases back from that. The camera never moves far or fast, because players have to see where
// they run.
class GameplayCameraWinnerBallFollow : public render::CameraPart {
 public:
  CLONEABLE(GameplayCameraWinnerBallFollow)

  void StartTracking(core::Transform& target);
  void StopTracking() { _target = nullptr; }  // the camera stays where it is
  void StartRelaxing();
  void SetRelaxingNormalizedTime(float time) { _normalizedRelaxingTime = time; }

  void Correct(render::VirtualCamera&, render::CameraStage, render::CameraState&, float seconds) override;

  // How far the camera rises, by the ball's distance from the picture. Both in metres.
  core::Curve HeightCurve = core::Curve::Linear({{0, 0}, {10, 2.5f}});
  // By seconds since the ball left the picture.
  core::Curve TrackingDumpCurve = core::Curve::EaseInOut(0, 0, 0.25f, 1);
  core::Curve RelaxingDumpCurve = core::Curve::EaseInOut(0, 0, 1, 1);
  float FarthestWay = 2, HighestSpeed = 4;  // metres, metres a second

 private:
  core::Vector3 CorrectionTowards(core::Vector3 ball, const render::CameraState& state);

  core::Ref<core::Transform> _target;
  bool _relaxing = false;
  float _normalizedRelaxingTime = 0;
  core::Vector3 _lastFrameCorrection, _relaxedFrom;
  double _lastSeen = 0;  // when the target was last in the picture
};

// The right, left and lower sides of a camera's view, as planes that face outwards.
class ViewFrustum {
 public:
  ViewFrustum(core::Vector3 position, core::Quaternion orientation, float fieldOfView, float aspect);

  // True if the point is beside or below the view. Above it doesn't count, as a ball always comes down again.
  bool IsOutside(core::Vector3 point) const;
  // Returns the point of the view's edge that is nearest to `planar`, at the same height. Returns `planar`
  // itself if the edge doesn't cross that height.
  core::Vector3 ClosestPoint(core::Vector3 target, core::Vector3 planar) const;

 private:
  struct Side {
    core::Vector3 normal;
    std::array<core::Vector3, 4> corners;  // around it
    float DistanceTo(core::Vector3 point) const { return Dot(normal, point - corners[0]); }
  };
  std::array<Side, 3> _sides;  // right, left, bottom
};

}  // namespace presentation
