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
  virtual bool AppliesToItself() const { return true; }  // false: only what is below its object
  virtual bool AdmitsTouch(core::Vector2 /*worldPoint*/) const { return true; }
};

// Fades its object with everything below, or keeps all of it from being used.
class Group : public Enclosure {
 public:
  CLONEABLE(Group)
  ~Group() override;
  float alpha = 1;
  bool interactable = true;  // false: its controls are switched off, but still stop touches
  bool takesTouches = true;  // false: they pass to what lies behind
  void Begin(Painter& painter) override { painter.PushAlpha(alpha); }
  void End(Painter& painter) override { painter.PopAlpha(); }
  bool AdmitsTouch(core::Vector2) const override { return takesTouches; }
};

// Clips everything below its object to its rectangle, whose edges may fade out. The object itself isn't
// clipped, so it can have a shadow.
class RectMask : public Enclosure {
 public:
  CLONEABLE(RectMask)
  core::Vector2 softness;
  void Begin(Painter& painter) override;
  void End(Painter& painter) override { painter.PopClip(); }
  bool AppliesToItself() const override { return false; }
  bool AdmitsTouch(core::Vector2 worldPoint) const override;
};

// Cuts its object and everything below to the shape of an image: `shape`, or if that is null, the image on
// its object. If inverted, it cuts out a hole instead, which also lets touches through.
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
