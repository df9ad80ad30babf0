#pragma once

#include "engine/render/camera.h"
#include "engine/ui/image.h"

namespace foundation {

// Shows a camera's view in an image on a screen.
class RenderTextureBuilder : public core::Behaviour {
 public:
  CLONEABLE(RenderTextureBuilder)
  core::Ref<ui::Image> rawImage;
  core::Ref<render::Camera> camera;
  std::shared_ptr<render::RenderTarget> renderTexture;
  bool cloneTexture = false;  // draws into a copy of renderTexture

 protected:
  void Awake() override;
  void OnDestroy() override;
  void OnCloned(const core::Copies& copies) override {
    copies.Follow(rawImage);
    copies.Follow(camera);
  }
};

}  // namespace foundation
