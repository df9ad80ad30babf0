#pragma once

#include "engine/ui/graphic.h"
#include "engine/ui/painter.h"

namespace ui {

class Image;

// Fades everything below its object as one.
class Group : public core::Behaviour, public Enclosure {
 public:
  CLONEABLE(Group)
  float alpha = 1;
  void Begin(Painter& painter) override { painter.PushAlpha(alpha); }
  void End(Painter& painter) override { painter.PopAlpha(); }
};

// Nothing below it shows outside its rectangle; the edges may fade out.
class RectMask : public core::Behaviour, public Enclosure {
 public:
  CLONEABLE(RectMask)
  core::Vector2 softness;
  void Begin(Painter& painter) override;
  void End(Painter& painter) override { painter.PopClip(); }
};

// Cuts what is below it to the shape of an image: the one on its object, or another. Or it leaves a hole
// there.
class ShapeMask : public core::Behaviour, public Enclosure {
 public:
  CLONEABLE(ShapeMask)
  core::Ref<Image> shape;
  bool inverted = false;
  void Begin(Painter& painter) override;
  void End(Painter& painter) override;

 private:
  bool _masks = false;
};

}  // namespace ui
