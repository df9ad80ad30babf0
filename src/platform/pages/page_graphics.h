#pragma once

#include "engine/core/color.h"
#include "engine/core/rect.h"
#include "engine/render/texture.h"
#include "platform/pages/css_box_properties.h"

namespace platform {

// A word as it was measured. Whoever draws it may keep more with it.
struct PageText {
  explicit PageText(float width) : Width(width) {}
  virtual ~PageText() = default;
  const float Width;
};

// What pages are measured and drawn with. Places are pixels from a page's upper left corner; y grows downwards, and a
// rectangle's x and y are its upper left corner.
class PageGraphics {
 public:
  virtual ~PageGraphics() = default;

  virtual float LineHeight(const RFont& font) const = 0;
  virtual std::shared_ptr<const PageText> Measure(const std::string& text, const RFont& font) const = 0;

  virtual bool IsVisible(const core::Rect& rect) const = 0;  // what isn't needn't be drawn
  // Nothing shows outside the rectangle until the Pop.
  virtual void PushClip(const core::Rect& rect) = 0;
  virtual void PopClip() = 0;

  struct Fill {
    core::Color From, To;  // the same for a plain one
    float Degrees = 90;    // of the way from one to the other: 0 is to the right, 90 down
  };
  struct Corners {
    float UpperLeft = 0, UpperRight = 0, LowerRight = 0, LowerLeft = 0;
  };
  enum class Dash : uint8_t { Solid, Dotted, Dashed };
  bool SmoothsCorners = true;  // of boxes and frames; false: they end with whole pixels

  virtual void DrawBox(const core::Rect& rect, const Fill& fill, const Corners& corners) = 0;
  virtual void DrawFrame(const core::Rect& rect, float width, core::Color color, const Corners& corners) = 0;
  virtual void DrawLine(core::Vector2 from, core::Vector2 to, float width, core::Color color, Dash dash) = 0;
  virtual void DrawText(const PageText& text, core::Vector2 place, core::Color color) = 0;
  virtual void DrawPolygon(const std::array<core::Vector2, 4>& corners, core::Color color) = 0;
  // The part is in the picture's pixels, from its upper left. One that is larger repeats it.
  virtual void DrawPicture(const render::Texture& picture, const core::Rect& rect,
                           const core::Rect& part) = 0;
};

}  // namespace platform
