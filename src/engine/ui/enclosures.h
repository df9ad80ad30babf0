#pragma once

#include "engine/ui/painter.h"
#include "engine/ui/rect_transform.h"

namespace ui {

class Image;

// Changes how its object and everything below it show, and which touches reach them.
class Enclosure : public core::Behaviour {
 public:
  ~Enclosure() override;
  virtual void Begin(Painter& painter) = 0;
  virtual void End(Painter& painter) = 0;
  virtual bool HoldsItself() const { return true; }  // false: only what is below its object
  virtual bool AdmitsTouch(core::Vector2 /*worldPoint*/) const { return true; }
};

// Fades everything below its object as one, or keeps it from being used.
class Group : public Enclosure {
 public:
  CLONEABLE(Group)
  ~Group() override;
  float alpha = 1;
  bool interactable = true;  // false: its controls are switched off, but still in the way
  bool takesTouches = true;  // false: they pass to what lies behind
  void Begin(Painter& painter) override { painter.PushAlpha(alpha); }
  void End(Painter& painter) override { painter.PopAlpha(); }
  bool AdmitsTouch(core::Vector2) const override { return takesTouches; }
};

// Nothing below it shows outside its rectangle; the edges may fade out. Its own shadow does.
class RectMask : public Enclosure {
 public:
  CLONEABLE(RectMask)
  core::Vector2 softness;
  void Begin(Painter& painter) override;
  void End(Painter& painter) override { painter.PopClip(); }
  bool HoldsItself() const override { return false; }
  bool AdmitsTouch(core::Vector2 worldPoint) const override;
};

// Cuts what is below it to the shape of an image: the one on its object, or another. Or it leaves a hole
// there, through which touches fall as well.
class ShapeMask : public Enclosure {
 public:
  CLONEABLE(ShapeMask)
  core::Ref<Image> shape;
  bool inverted = false;
  void Begin(Painter& painter) override;
  void End(Painter& painter) override;
  bool AdmitsTouch(core::Vector2 worldPoint) const override;

 protected:
  void OnCloned(const core::Copies& copies) override;

 private:
  const Image* Shape() const;
  bool _masks = false;
};

}  // namespace ui
