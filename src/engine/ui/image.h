#pragma once

#include "engine/ui/painter.h"
#include "engine/ui/visual.h"

namespace ui {

// A picture on a surface, or one of the two: panels, strips, icons, portraits. With neither it is a plain
// box.
class Image : public Visual {
 public:
  CLONEABLE(Image)

  enum class Type : uint8_t { Simple, Sliced, Tiled, Filled };
  enum class FillMethod : uint8_t { Horizontal, Vertical, Radial };

  std::shared_ptr<Sprite> sprite;
  std::shared_ptr<render::Texture> texture;  // instead of the sprite: what a camera or a video draws into
  Surface surface{core::Color::Clear};       // also rounds the picture's corners
  Type type = Type::Simple;
  bool preserveAspect = false;
  bool fillCenter = true;  // false: the middle of a sliced picture stays empty

  // How much of a filled picture shows, from 0 to 1: from the left, from below, or clockwise from the top.
  FillMethod fillMethod = FillMethod::Radial;
  float fillAmount = 1;
  bool fillReversed = false;

  // Sets colours that tint the picture, or replace the surface's own.
  void SetFill(const Fill& fill) { _fill = fill; }

  // Returns a mask that cuts others to this image's shape.
  Painter::Mask AsMask() const;

 protected:
  void Paint(Painter& painter) override;

 private:
  void PaintPicture(Painter& painter, const core::Rect& area);
  std::optional<Fill> _fill;
};

}  // namespace ui
