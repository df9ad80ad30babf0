#pragma once

#include "engine/core/behaviour.h"
#include "ui/theme/widgets.h"

namespace render {
class Camera;
}

namespace ui {

// An image of a small stage, which a camera films while it can be seen. What stands on the stage ends with the
// image.
class StageView : public core::Behaviour {
 public:
  static StageView& Create(theme::Parent parent);  // all over its parent

  core::Transform& Stage() const { return *_stage; }  // far from all else in the world
  render::Camera& Camera() const { return *_camera; }
  // Where a point of the stage shows, seen from the image's middle.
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
