#pragma once

#include "engine/core/color.h"
#include "engine/ui/rect_transform.h"

namespace ui {

class Painter;

// Something that shows within its object's rectangle.
class Graphic : public core::Behaviour {
 public:
  core::Color color = core::Color::White;  // tints and fades it
  bool takesTouches = true;                // they reach its object, and nothing that lies behind
  float touchMargin = 0;                   // how far around it they still count

  RectTransform& GetRect() const;
  core::Rect Area() const { return GetRect().Rect(); }  // local

  virtual void Draw(Painter& painter) = 0;
  // What it would like to take up; nothing: what its rectangle was given.
  virtual std::optional<Extent> WidthWanted() const { return {}; }
  virtual std::optional<Extent> HeightWanted(float /*width*/) const { return {}; }
  virtual bool Covers(core::Vector2 localPoint) const;  // whether a touch there is on it

 protected:
  Graphic() = default;
  Graphic(const Graphic&) = default;
  void SizeChanged();  // of what it would like to take up
};

// Shows nothing, but touches don't pass it.
class TouchArea : public Graphic {
 public:
  CLONEABLE(TouchArea)
  ~TouchArea() override;
  void Draw(Painter&) override {}
};

}  // namespace ui
