#pragma once

#include "engine/core/color.h"
#include "engine/ui/rect_transform.h"

namespace ui {

class Painter;

// Something that shows within its object's rectangle.
class Graphic : public core::Behaviour {
 public:
  core::Color color = core::Color::White;  // tints and fades the graphic
  bool takesTouches = true;                // touches reach its object, and nothing behind it
  float touchMargin = 0;                   // how far outside its rectangle touches still count

  RectTransform& GetRect() const;
  core::Rect Area() const { return GetRect().Rect(); }  // local

  virtual void Draw(Painter& painter) = 0;
  // Returns the size that its contents ask for, or nullopt if it takes the size given to its rectangle.
  virtual std::optional<LayoutSize> WidthWanted() const { return {}; }
  virtual std::optional<LayoutSize> HeightWanted(float /*width*/) const { return {}; }
  virtual bool Covers(core::Vector2 localPoint) const;  // true if a touch there hits it

 protected:
  Graphic() = default;
  Graphic(const Graphic&) = default;
  void SizeChanged();  // call when the wanted size has changed
};

// Shows nothing, but touches don't pass it.
class TouchArea : public Graphic {
 public:
  CLONEABLE(TouchArea)
  ~TouchArea() override;
  void Draw(Painter&) override {}
};

}  // namespace ui
