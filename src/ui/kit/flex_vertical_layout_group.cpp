/*
 * Stacks children at one common scale: the given width divided by the width the stack prefers.
 * HeightWanted and Arrange both take it from ScaleIn, so the height asked for matches what Arrange
 * fills at the same width. Children are measured unscaled, and the scale is then applied to
 * margins, spacing and sizes alike.
 */
#include "ui/kit/flex_vertical_layout_group.h"

namespace ui {

Extent FlexVerticalLayoutGroup::WidthWanted(const RectTransform& rect) const {
  Extent wanted;
  rect.ForEachLaidOut([&](const RectTransform& child) {
    const Extent its = child.WidthWanted();
    wanted.least = std::max(wanted.least, its.least);
    wanted.preferred = std::max(wanted.preferred, its.preferred);
  });
  const float margins = _padding.left + _padding.right;
  return {wanted.least + margins, wanted.preferred + margins, 1};
}

// A widest child of 180 with margins of 10 on both sides wants 200, so a width of 100 gives 0.5. A
// stack that wants no width keeps 1 instead of dividing by zero.
float FlexVerticalLayoutGroup::ScaleIn(const RectTransform& rect, float width) const {
  const float wanted = WidthWanted(rect).preferred;
  return wanted > 0 ? width / wanted : 1;
}

Extent FlexVerticalLayoutGroup::HeightWanted(const RectTransform& rect, float width) const {
  // Every child adds one spacing below, but n children have n - 1 gaps, so one is taken off in
  // advance. Without children there is nothing to offset, and it is put back.
  float height = _padding.top + _padding.bottom - _spacing;
  bool isEmpty = true;
  rect.ForEachLaidOut([&](const RectTransform& child) {
    height += child.HeightWanted(child.WidthWanted().preferred).preferred + _spacing;
    isEmpty = false;
  });
  if (isEmpty) height += _spacing;
  height *= ScaleIn(rect, width);
  return {height, height, 0};
}

void FlexVerticalLayoutGroup::Arrange(RectTransform& rect) const {
  const core::Rect room = rect.RoomForChildren();
  const float scale = ScaleIn(rect, room.width);
  // Unequal margins move the centre line by half their scaled difference.
  const float middle = room.x + (room.width + scale * (_padding.left - _padding.right)) / 2;
  float top = room.YMax() - scale * _padding.top;
  rect.ForEachLaidOut([&](RectTransform& child) {
    const float width = child.WidthWanted().preferred, height = child.HeightWanted(width).preferred;
    // A slot has the child's own size: scaled about its pivot, it covers what it is meant to.
    const core::Vector2 pivot = child.Pivot();
    const core::Vector2 at{middle + scale * width * (pivot.x - 0.5f), top - scale * height * (1 - pivot.y)};
    child.SetLocalScale({scale, scale, 1});
    child.SetSlot({at.x - pivot.x * width, at.y - pivot.y * height, width, height});
    top -= scale * (height + _spacing);
  });
}

}  // namespace ui
