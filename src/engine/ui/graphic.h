#pragma once

#include "engine/core/color.h"
#include "engine/ui/rect_transform.h"

namespace ui {

class Painter;

// Something that shows within its object's rectangle.
class Graphic : public core::Behaviour {
 public:
  core::Color color = core::Color::White;  // tints and fades it

  RectTransform& GetRect() const;
  core::Rect Area() const { return GetRect().Rect(); }  // local

  virtual void Draw(Painter& painter) = 0;

 protected:
  Graphic() = default;
  Graphic(const Graphic&) = default;
  virtual void SizeChanged() {}  // of what it shows
};

// Changes how its object and everything below it show: fades, cuts off, masks.
class Enclosure {
 public:
  virtual void Begin(Painter& painter) = 0;
  virtual void End(Painter& painter) = 0;

 protected:
  ~Enclosure() = default;
};

}  // namespace ui
