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
  // The size that its contents ask for. nullopt: the size that its rectangle was given.
  virtual std::optional<LayoutSize> WidthWanted() const { return {}; }
  virtual std::optional<LayoutSize> HeightWanted(float /*width*/) const { return {}; }
  virtual bool Covers(core::Vector2 localPoint) const;  // whether a touch there is on it

 protected:
  Graphic() = default;
  Graphic(const Graphic&) = default;
  void SizeChanged();  // to be called when the size that it wants has changed
};

// Shows nothing, but touches don't pass it.
class TouchArea : public Graphic {
 public:
  CLONEABLE(TouchArea)
  ~TouchArea() override;
  void Draw(Painter&) override {}
};

}  // namespace ui
