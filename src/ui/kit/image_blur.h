#pragma once

#include "engine/ui/graphic.h"

namespace render {
class RenderTarget;
}

namespace ui {

// What lies below its canvas, out of focus: the ground of popups. Shows nothing where the device's quality
// allows no blur, so something plain should lie over or under it.
class ImageBlur : public Graphic {
 public:
  CLONEABLE(ImageBlur)
  ImageBlur() { takesTouches = false; }
  ImageBlur(const ImageBlur& other) : Graphic(other), isDynamic(other.isDynamic) {}

  bool isDynamic = false;  // follows what happens there; otherwise it is as it was when this began to show

  void UpdateBlurTexture();  // looks again
  void Draw(Painter& painter) override;

 protected:
  void OnDisable() override { UpdateBlurTexture(); }

 private:
  std::shared_ptr<render::RenderTarget> _blurred;  // a quarter of the screen's size
};

}  // namespace ui
