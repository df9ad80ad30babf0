#include "platform/pages/css_box_painter.h"

namespace platform {

namespace {

// Colours that styles begin with have names.
core::Color ColorOf(const std::string& text, core::Color otherwise = core::Color::Clear) {
  if (text == "black") return core::Color::Black;
  if (text == "white") return core::Color::White;
  return CssValueParser::TryGetColor(text).value_or(otherwise);
}

float RadiusOf(const std::string& length) {
  return length == "0" ? 0 : float(CssValueParser::ParsePlainNumber(length));  // in pixels
}
PageGraphics::Corners CornersOf(const CssBox& box) {
  return {RadiusOf(box.CornerNwRadius), RadiusOf(box.CornerNeRadius), RadiusOf(box.CornerSeRadius),
          RadiusOf(box.CornerSwRadius)};
}
bool IsRounded(const PageGraphics::Corners& corners) {
  return std::max({corners.UpperLeft, corners.UpperRight, corners.LowerRight, corners.LowerLeft}) > 0;
}

core::Rect BoundsOf(const CssLineBox& line) {
  core::Rect all = line.Rectangles.front().second;
  for (const auto& [box, rect] : line.Rectangles)
    all = core::Rect::MinMax(std::min(all.x, rect.x), std::min(all.y, rect.y),
                             std::max(all.XMax(), rect.XMax()), std::max(all.YMax(), rect.YMax()));
  return all;
}

core::Color Darker(core::Color color) { return {color.r / 2, color.g / 2, color.b / 2, 1}; }

}  // namespace

void CssBoxPainter::Paint(const CssBox& box) const {
  if (box.Display == "none" || box.Visibility != "visible" || !box.Layout) return;
  const CssBoxLayout& layout = *box.Layout;
  const core::Rect bounds = layout.Bounds();
  if (bounds.height > 0 && !_graphics.IsVisible(bounds)) return;  // rows of tables have no place of their own
  const bool isCell = box.Display == "table-cell";
  if (isCell && box.EmptyCells == "hide" && box.Boxes().empty()) return;

  if (!box.IsInline() && bounds.width > 0 && bounds.height > 0) {
    PaintBackground(box, bounds);
    PaintBorders(box, bounds, true, true);
  }
  if (layout.Marker) PaintWord(*layout.Marker);
  const bool clips = box.Overflow == "hidden" && !isCell;
  if (clips) _graphics.PushClip(bounds);
  for (const CssLineBox& line : layout.LineBoxes) PaintInlineBoxes(line);
  if (layout.LineBoxes.empty())
    for (const bool isAbsolute : {false, true})
      for (const auto& child : box.Boxes())
        if ((child->Position == "absolute" || child->Position == "fixed") == isAbsolute) Paint(*child);
  if (clips) _graphics.PopClip();
}

void CssBoxPainter::PaintInlineBoxes(const CssLineBox& line) const {
  if (line.Rectangles.empty() || !_graphics.IsVisible(BoundsOf(line))) return;
  const auto isHidden = [](const CssBox& box) { return box.Visibility != "visible"; };
  // Those around come after those inside, which are to be seen before them.
  for (size_t i = line.Rectangles.size(); i-- > 0;) {
    const auto& [box, rect] = line.Rectangles[i];
    if (isHidden(*box)) continue;
    PaintBackground(*box, rect);
    PaintBorders(*box, rect, box->Layout->FirstHostingLineBox == &line,
                 box->Layout->LastHostingLineBox == &line);
  }
  for (const CssPlacedWord* word : line.Words)
    if (!isHidden(*word->OwnerBox)) PaintWord(*word);
  for (const auto& [box, rect] : line.Rectangles)
    if (!isHidden(*box)) PaintDecoration(*box, rect);
}

void CssBoxPainter::PaintBackground(const CssBox& box, const core::Rect& rect) const {
  const core::Color color = ColorOf(box.BackgroundColor);
  const bool hasGradient = box.BackgroundGradient != "none";
  if (!hasGradient && color.a <= 0) return;
  _graphics.DrawBox(rect,
                    {.From = color,
                     .To = hasGradient ? ColorOf(box.BackgroundGradient) : color,
                     .Degrees = float(CssValueParser::ParseNumber(box.BackgroundGradientAngle, 360))},
                    CornersOf(box));
}

void CssBoxPainter::PaintBorders(const CssBox& box, const core::Rect& rect, bool isFirst, bool isLast) const {
  const CssSides& width = box.Layout->Border;
  if (width.Top + width.Right + width.Bottom + width.Left <= 0) return;
  const PageGraphics::Corners corners = CornersOf(box);
  if (IsRounded(corners) && isFirst && isLast)  // which all sides share
    return _graphics.DrawFrame(rect, width.Top, ColorOf(box.BorderTopColor), corners);

  const auto draw = [&](const std::string& style, const std::string& colorText, float thickness, bool isUpper,
                        core::Vector2 from, core::Vector2 to) {
    if (thickness <= 0) return;
    const core::Color color = ColorOf(colorText);
    const bool isDark = style == (isUpper ? "inset" : "outset");
    const auto dash = style == "dotted"   ? PageGraphics::Dash::Dotted
                      : style == "dashed" ? PageGraphics::Dash::Dashed
                                          : PageGraphics::Dash::Solid;
    _graphics.DrawLine(from, to, thickness, isDark ? Darker(color) : color, dash);
  };
  const float top = rect.y + width.Top / 2, bottom = rect.YMax() - width.Bottom / 2;
  const float left = rect.x + width.Left / 2, right = rect.XMax() - width.Right / 2;
  draw(box.BorderTopStyle, box.BorderTopColor, width.Top, true, {rect.x, top}, {rect.XMax(), top});
  draw(box.BorderBottomStyle, box.BorderBottomColor, width.Bottom, false, {rect.x, bottom},
       {rect.XMax(), bottom});
  if (isFirst)
    draw(box.BorderLeftStyle, box.BorderLeftColor, width.Left, true, {left, rect.y}, {left, rect.YMax()});
  if (isLast)
    draw(box.BorderRightStyle, box.BorderRightColor, width.Right, false, {right, rect.y},
         {right, rect.YMax()});
}

void CssBoxPainter::PaintWord(const CssPlacedWord& word) const {
  const CssBox& box = *word.OwnerBox;
  if (!word.IsImage()) {
    if (word.Text)
      _graphics.DrawText(*word.Text, {word.Left, word.Top}, ColorOf(box.Color, core::Color::Black));
    return;
  }
  const CssBoxLayout& layout = *box.Layout;
  const float above = layout.Border.Top + layout.Padding.Top;
  const float sides = above + layout.Padding.Bottom + layout.Border.Bottom;
  if (layout.Picture)
    _graphics.DrawPicture(*layout.Picture, {word.Left, word.Top + above, word.Width, word.Height - sides});
}

void CssBoxPainter::PaintDecoration(const CssBox& box, const core::Rect& rect) const {
  constexpr float kUnderline = 0.85f;  // where letters end, of a line's height
  float share = 0;
  if (box.TextDecoration == "underline")
    share = kUnderline;
  else if (box.TextDecoration == "line-through")
    share = 0.5f;
  else if (box.TextDecoration != "overline")
    return;
  const float y = rect.y + rect.height * share;
  _graphics.DrawLine({rect.x, y}, {rect.XMax(), y}, std::max(1.f, rect.height / 20),
                     ColorOf(box.Color, core::Color::Black), PageGraphics::Dash::Solid);
}

}  // namespace platform
