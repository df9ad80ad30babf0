/*
 * Holds a text and its style, and lays it out only when someone asks. Changes to either go through
 * Changed, which voids both caches and reports a new size; Layout and Measure then compute again
 * as needed.
 */
#include "engine/ui/text.h"

namespace ui {

void Text::Write(std::string_view text, bool prepared, bool fromRight) {
  if (_writing.text == text && _writing.prepared == prepared && _writing.fromRight == fromRight) return;
  _writing.text = text;
  _writing.prepared = prepared;
  _writing.fromRight = fromRight;
  Changed();
}

void Text::SetTags(bool on) {
  if (std::exchange(_writing.tags, on) != on) Changed();
}

void Text::SetStyle(const TextStyle& style) {
  _style = style;
  Changed();
}

void Text::SetScale(float scale) {
  if (std::exchange(_scale, scale) != scale) Changed();
}

TextStyle Text::ShownStyle() const {
  TextStyle style = _style;
  // Cuts off fractions, so 15 at a scale of 0.9 gives 13.
  if (_scale != 1) style.size = std::trunc(style.size * _scale);
  if (style.align != Align::Center && GetRect().IsMirrored())
    style.align = style.align == Align::Left ? Align::Right : Align::Left;
  return style;
}

void Text::Changed() {
  // No real room or width is negative, so both caches miss next time.
  _room = {-1, -1};
  _measuredFor = -1;
  SizeChanged();
}

const TextLayout& Text::Layout() const {
  const core::Vector2 room = Area().Size();
  // Mirroring comes from the rectangle, not through Changed, so it is compared here.
  if (room.x != _room.x || room.y != _room.y || _isMirrored != GetRect().IsMirrored()) {
    _layout = TextLayout(_writing, ShownStyle(), room);
    _room = room;
    _isMirrored = GetRect().IsMirrored();
  }
  return _layout;
}

core::Vector2 Text::Measure(float width) const {
  if (width != _measuredFor) {
    _measured = TextLayout(_writing, ShownStyle(), {width, std::numeric_limits<float>::infinity()}).Size();
    _measuredFor = width;
  }
  return _measured;
}

std::optional<LayoutSize> Text::WidthWanted() const {
  const float width = std::ceil(Measure().x);  // rounded up, or rounding errors would shrink the text
  // The layout may shrink to `leastScale`, so that share is the least width: 80 of 100 at 0.8.
  return LayoutSize{width * _style.leastScale, width};
}

std::optional<LayoutSize> Text::HeightWanted(float width) const {
  const float height = std::ceil(Measure(width).y);
  return LayoutSize{height, height};
}

void Text::Paint(Painter& painter) {
  if (!_writing.text.empty()) painter.Draw(Layout(), Area().Center(), look, Effects(), color);
}

}  // namespace ui
