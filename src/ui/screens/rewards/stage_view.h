#pragma once

#include "engine/core/behaviour.h"
#include "ui/theme/widgets.h"

namespace render {
class Camera;
}

namespace ui {

// Shows a small 3D stage as an image. The stage is only rendered while the image is visible. Objects on the
// stage are destroyed with it.
class StageView : public core::Behaviour {
 public:
  static StageView& Create(theme::Parent parent);  // fills its parent

  core::Transform& Stage() const { return *_stage; }  // far from all else in the world
  render::Camera& Camera() const { return *_camera; }
  // Returns where a point of the stage appears, relative to the image's centre.
  core::Vector2 PlaceOf(core::Vector3 pointOnStage) const;

 protected:
  void Awake() override;
  void Update() override;

 private:
  void FitPicture();

  core::Ref<core::Transform> _stage;
  core::Ref<render::Camera> _camera;
};

}  // namespace ui
