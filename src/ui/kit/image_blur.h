#pragma once

#include "engine/ui/graphic.h"

namespace render {
class RenderTarget;
}

namespace ui {

// Shows what lies below its canvas, blurred: the background of popups. Shows nothing where the device's
// quality settings allow no blur, so something plain should lie over or under it.
class ImageBlur : public Graphic {
 public:
  CLONEABLE(ImageBlur)
  ImageBlur() { takesTouches = false; }
  ImageBlur(const ImageBlur& other) : Graphic(other), isDynamic(other.isDynamic) {}

  bool isDynamic = false;  // updated in each frame; otherwise as it was when first drawn

  void UpdateBlurTexture();  // takes a new picture with the next draw
  void Draw(Painter& painter) override;

 protected:
  void OnDisable() override { UpdateBlurTexture(); }

 private:
  std::shared_ptr<render::RenderTarget> _blurred;  // a quarter of the screen's size
};

}  // namespace ui
