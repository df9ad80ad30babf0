#pragma once

#include "engine/render/rig/virtual_camera.h"

namespace render {
class TargetGroup;
}

namespace presentation {

class WholeCourtInterestTargetGroup;

// Enlarges the court's interest points that lie outside the picture, so that the camera pulls back.
class GameplayCameraInterestPointsRadiiAdjust : public render::CameraPart {
 public:
  CLONEABLE(GameplayCameraInterestPointsRadiiAdjust)
  core::Ref<WholeCourtInterestTargetGroup> TargetCourtInterestGroup;
  void Correct(render::VirtualCamera&, render::CameraStage, render::CameraState&, float seconds) override;
};

// Keeps the camera on the line from what it looks at through what it follows.
class GameplayCameraFollowCentralizer : public render::CameraPart {
 public:
  CLONEABLE(GameplayCameraFollowCentralizer)
  core::Ref<core::Transform> Follow;
  void SetLookAt(render::TargetGroup& focus) { _lookAtFocus = &focus; }
  void Correct(render::VirtualCamera&, render::CameraStage, render::CameraState&, float seconds) override;

 private:
  core::Ref<render::TargetGroup> _lookAtFocus;
};

// Keeps the camera within a distance from the net, along the court.
class GameplayCameraRetreatLimiter : public render::CameraPart {
 public:
  CLONEABLE(GameplayCameraRetreatLimiter)
  explicit GameplayCameraRetreatLimiter(float maxRetreat) : _maxRetreat(std::abs(maxRetreat)) {}
  void Correct(render::VirtualCamera&, render::CameraStage, render::CameraState&, float seconds) override;

 private:
  float _maxRetreat;
};

// Makes the camera move along with the player rather than turn to the far side. Otherwise a ball down the
// line would leave the picture on tall screens.
class GameplayCameraTurnLimiter : public render::CameraPart {
 public:
  CLONEABLE(GameplayCameraTurnLimiter)
  void Correct(render::VirtualCamera&, render::CameraStage, render::CameraState&, float seconds) override;
};

// Moves the camera aside just so far that the player stays in the picture, whatever else it looks at.
class GameplayCameraPlayerKeeper : public render::CameraPart {
 public:
  CLONEABLE(GameplayCameraPlayerKeeper)
  core::Ref<core::Transform> Player;
  void Correct(render::VirtualCamera&, render::CameraStage, render::CameraState&, float seconds) override;
};

}  // namespace presentation
