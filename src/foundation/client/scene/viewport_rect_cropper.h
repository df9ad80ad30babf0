#pragma once

#include "engine/render/camera.h"
#include "engine/ui/rect_transform.h"

namespace foundation {

// Narrows a camera's picture if the camera's rectangle is wider than the container.
class ViewportRectCropper : public core::Behaviour {
 public:
  CLONEABLE(ViewportRectCropper)
  core::Ref<render::Camera> targetCamera;
  core::Ref<ui::RectTransform> containerRectangle;

  void UpdateViewportRect();

 protected:
  void OnEnable() override { UpdateViewportRect(); }
  void LateUpdate() override { UpdateViewportRect(); }
  void OnCloned(const core::Copies& copies) override {
    copies.Follow(targetCamera);
    copies.Follow(containerRectangle);
  }
};

}  // namespace foundation
