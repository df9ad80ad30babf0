#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/ref.h"
#include "engine/core/vector.h"

namespace render {
class Transposer;
class VirtualCamera;
}  // namespace render

namespace presentation {

// Moves the camera closer or further back as the player runs to the net and back.
class GameplayCameraDepthController : public core::Behaviour {
 public:
  CLONEABLE(GameplayCameraDepthController)
  core::Ref<render::Transposer> Transposer;
  core::Ref<core::Transform> PlayerAnchor;
  float PlayerAtNetCameraDepth = -5, PlayerAtEndCourtCameraDepth = -5;

 protected:
  void Update() override;
};

// Keeps the near plane NearPlaneBarrier metres in front of the net, so that nothing closer to the camera
// hides the court.
class GameplayCameraNearPlaneController : public core::Behaviour {
 public:
  CLONEABLE(GameplayCameraNearPlaneController)
  core::Ref<render::VirtualCamera> VirtualCamera;
  float NearPlaneBarrier = 0;
  float Speed = 0.1f;  // metres in a 60th of a second

 protected:
  void Update() override;
};

// Raises or lowers the camera until the far end of the court shows at a given height.
class GamplayCameraHeightController : public core::Behaviour {
 public:
  CLONEABLE(GamplayCameraHeightController)
  core::Ref<render::Transposer> Transposer;
  core::Ref<core::Transform> OpponentAnchor, EndCourtLeft, EndCourtRight;
  float MinHeight = 5, MaxHeight = 9, ScreenTopHeight = 0.7f, AllowedHeightBuffer = 0.02f, Speed = 1;
  bool Running = true;  // false: the camera returns to its initial height

 protected:
  void Start() override;
  void Update() override;

 private:
  core::Vector3 _originalOffset;
};

}  // namespace presentation
