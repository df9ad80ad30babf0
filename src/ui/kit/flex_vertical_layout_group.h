#pragma once

#include "engine/ui/layout.h"

namespace ui {

// One below the other in their own sizes, all scaled alike until the widest fills the width: the stack keeps its
// proportions on any screen.
class FlexVerticalLayoutGroup : public Layout {
 public:
  CLONEABLE(FlexVerticalLayoutGroup)
  explicit FlexVerticalLayoutGroup(float spacing = 0, const Padding& padding = {})
      : _spacing(spacing), _padding(padding) {}

  Extent WidthWanted(const RectTransform& rect) const override;
  Extent HeightWanted(const RectTransform& rect, float width) const override;
  void Arrange(RectTransform& rect) const override;

 private:
  float ScaleIn(const RectTransform& rect, float width) const;

  float _spacing;
  Padding _padding;
};

}  // namespace ui
