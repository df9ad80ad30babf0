#pragma once

#include "engine/core/color.h"
#include "engine/core/rect.h"
#include "engine/render/texture.h"
#include "platform/pages/css_box_properties.h"

namespace platform {

// A word with its measured width. Implementations of PageGraphics may derive from it.
struct PageText {
  explicit PageText(float width) : Width(width) {}
  virtual ~PageText() = default;
  const float Width;
};

// What pages are measured and drawn with. Places are pixels from a page's upper left corner; y grows
// downwards, and a rectangle's x and y are its upper left corner.
class PageGraphics {
 public:
  virtual ~PageGraphics() = default;

  virtual float LineHeight(const RFont& font) const = 0;
  virtual std::shared_ptr<const PageText> Measure(const std::string& text, const RFont& font) const = 0;

  virtual bool IsVisible(const core::Rect& rect) const = 0;  // if false, drawing can be skipped
  // Nothing shows outside the rectangle until the Pop.
  virtual void PushClip(const core::Rect& rect) = 0;
  virtual void PopClip() = 0;

  struct Fill {
    core::Color From, To;  // equal for a plain colour
    float Degrees = 90;    // the direction from `From` to `To`: 0 is to the right, 90 down
  };
  struct Corners {
    float UpperLeft = 0, UpperRight = 0, LowerRight = 0, LowerLeft = 0;
  };
  enum class Dash : uint8_t { Solid, Dotted, Dashed };
  bool SmoothsCorners = true;  // of boxes and frames; false: without antialiasing

  virtual void DrawBox(const core::Rect& rect, const Fill& fill, const Corners& corners) = 0;
  virtual void DrawFrame(const core::Rect& rect, float width, core::Color color, const Corners& corners) = 0;
  virtual void DrawLine(core::Vector2 from, core::Vector2 to, float width, core::Color color, Dash dash) = 0;
  virtual void DrawText(const PageText& text, core::Vector2 place, core::Color color) = 0;
  virtual void DrawPolygon(const std::array<core::Vector2, 4>& corners, core::Color color) = 0;
  // `part` is in the picture's pixels, from its upper left. If it is larger than the picture, the picture
  // repeats.
  virtual void DrawPicture(const render::Texture& picture, const core::Rect& rect,
                           const core::Rect& part) = 0;
};

}  // namespace platform
