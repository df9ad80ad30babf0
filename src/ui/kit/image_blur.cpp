/*
 * Draws a blurred, reduced copy of the screen's picture over its area. The copy lives in a
 * borrowed render target, which Draw fills and UpdateBlurTexture gives back.
 */
#include "ui/kit/image_blur.h"

#include "engine/render/filters.h"
#include "engine/render/screen.h"
#include "engine/ui/painter.h"
#include "foundation/client/quality_wrapper.h"

namespace ui {

// Leaves `_blurred` null, which makes the next Draw that blurs borrow a target and fill it anew.
void ImageBlur::UpdateBlurTexture() { render::ReturnTarget(std::exchange(_blurred, nullptr)); }

void ImageBlur::Draw(Painter& painter) {
  using foundation::BlurSettings;
  const bool isWanted =
      isDynamic ? BlurSettings::IsUiDynamicBlurEnabled() : BlurSettings::IsUiStaticBlurEnabled();
  if (!painter.IsRecording() || !isWanted) return;

  // The screen's picture already contains the canvases below this one, but not this one itself.
  const std::shared_ptr<render::RenderTarget> below(std::shared_ptr<void>(), &render::Screen::Picture());
  // A screen of 1920 by 1080 gives 480 by 270. The lower limit of 1 keeps a tiny picture from
  // asking for an empty target.
  const int width = std::max(below->Width() / 4, 1), height = std::max(below->Height() / 4, 1);
  const bool fits = _blurred && _blurred->Width() == width && _blurred->Height() == height;
  if (!fits) {
    UpdateBlurTexture();
    _blurred = render::BorrowTarget(width, height);
  }
  // A static blur is made only for a new target, so after UpdateBlurTexture or a change of the
  // screen's size.
  if (!fits || isDynamic) render::BlurInto(below, _blurred);
  painter.Draw(Area(), Picture{_blurred.get()}, color);
}

}  // namespace ui
