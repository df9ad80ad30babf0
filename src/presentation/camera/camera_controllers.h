#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/ref.h"
#include "engine/core/vector.h"

namespace render {
class Transposer;
class VirtualCamera;
}  // namespace render

namespace presentation {

// Comes closer or steps back as the player runs to the net and back.
class GameplayCameraDepthController : public core::Behaviour {
 public:
  CLONEABLE(GameplayCameraDepthController)
  core::Ref<render::Transposer> Transposer;
  core::Ref<core::Transform> PlayerAnchor;
  float PlayerAtNetCameraDepth = -5, PlayerAtEndCourtCameraDepth = -5;

 protected:
  void Update() override;
};

// Moves the near plane so that nothing behind a barrier hides the court.
class GameplayCameraNearPlaneController : public core::Behaviour {
 public:
  CLONEABLE(GameplayCameraNearPlaneController)
  core::Ref<render::VirtualCamera> VirtualCamera;
  float NearPlaneBarrier = 0, Speed = 0.1f;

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
  bool Running = true;  // off: back to its first height

 protected:
  void Start() override;
  void Update() override;

 private:
  core::Vector3 _originalOffset;
};

}  // namespace presentation
