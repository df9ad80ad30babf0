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

bool IsShown(const std::string& style, float width) {
  return width > 0 && !style.empty() && style != "none" && style != "hidden";
}

constexpr core::Color kLightGray = core::Color::FromBytes(211, 211, 211);

}  // namespace

void CssBoxPainter::PaintPage(const CssBox& root, std::span<const CssBox* const> fixed) {
  Paint(root);
  _way = _scrolled;
  for (const CssBox* box : fixed) Paint(*box);
}

void CssBoxPainter::Paint(const CssBox& box) {
  if (box.Display == "none" || box.Visibility != "visible" || !box.Layout) return;
  const CssBoxLayout& layout = *box.Layout;
  const core::Rect bounds = Moved(layout.Bounds());
  if (bounds.height > 0 && !_graphics.IsVisible(bounds)) return;  // rows of tables have no place of their own
  const bool isCell = box.Display == "table-cell";
  if (isCell && box.EmptyCells == "hide" && box.Boxes().empty()) return;

  if (!box.IsInline() && bounds.width > 0 && bounds.height > 0) {
    PaintBackground(box, bounds, true);
    PaintBorders(box, bounds, true, true);
  }
  if (layout.Marker) PaintWord(*layout.Marker);
  const bool clips = box.Overflow == "hidden" && !isCell;
  if (clips) _graphics.PushClip(bounds);
  for (const CssLineBox& line : layout.LineBoxes) PaintInlineBoxes(line);
  if (layout.LineBoxes.empty()) PaintChildren(box);
  if (clips) _graphics.PopClip();
}

void CssBoxPainter::PaintChildren(const CssBox& box) {
  for (const auto& child : box.Boxes())
    if (child->Position != "absolute" && child->Position != "fixed") Paint(*child);
  for (const auto& child : box.Boxes())
    if (child->Position == "absolute") Paint(*child);
}

void CssBoxPainter::PaintInlineBoxes(const CssLineBox& line) const {
  if (line.Rectangles.empty() || !_graphics.IsVisible(Moved(BoundsOf(line)))) return;
  const auto isHidden = [](const CssBox& box) { return box.Visibility != "visible"; };
  const auto isFirst = [&](const CssBox& box) { return box.Layout->FirstHostingLineBox == &line; };
  const auto isLast = [&](const CssBox& box) { return box.Layout->LastHostingLineBox == &line; };
  // Those around come after those inside, which are to be seen before them.
  for (size_t i = line.Rectangles.size(); i-- > 0;) {
    const auto& [box, rect] = line.Rectangles[i];
    if (isHidden(*box)) continue;
    PaintBackground(*box, Moved(rect), isFirst(*box));
    PaintBorders(*box, Moved(rect), isFirst(*box), isLast(*box));
  }
  for (const CssPlacedWord* word : line.Words)
    if (!isHidden(*word->OwnerBox)) PaintWord(*word);
  for (const auto& [box, rect] : line.Rectangles)
    if (!isHidden(*box)) PaintDecoration(*box, Moved(rect), isFirst(*box), isLast(*box));
}

void CssBoxPainter::PaintBackground(const CssBox& box, const core::Rect& rect, bool isFirst) const {
  const core::Color color = ColorOf(box.BackgroundColor);
  const bool hasGradient = box.BackgroundGradient != "none";
  if (hasGradient || color.a > 0)
    _graphics.DrawBox(rect,
                      {.From = color,
                       .To = hasGradient ? ColorOf(box.BackgroundGradient) : color,
                       .Degrees = float(CssValueParser::ParseNumber(box.BackgroundGradientAngle, 360))},
                      CornersOf(box));
  if (isFirst && box.Layout->Background && box.Layout->Background->Picture) PaintBackgroundImage(box, rect);
}

// "right bottom" or "center"; any other place with a 0 in it is the upper left.
void CssBoxPainter::PaintBackgroundImage(const CssBox& box, const core::Rect& rect) const {
  const render::Texture& picture = *box.Layout->Background->Picture;
  const core::Vector2 size{float(picture.Width()), float(picture.Height())};
  const auto place = [&](const char* start, const char* end, float room) {
    const auto says = [&](const char* word) {
      return box.BackgroundPosition.find(word) != std::string::npos;
    };
    return says(start) ? 0 : says(end) ? room : says("0") ? 0 : room / 2;
  };
  const core::Vector2 first{rect.x + place("left", "right", rect.width - size.x),
                            rect.y + place("top", "bottom", rect.height - size.y)};
  core::Rect area = rect;
  if (box.BackgroundRepeat == "no-repeat" || box.BackgroundRepeat == "repeat-y")
    area = core::Rect::MinMax(std::max(rect.x, first.x), area.y, std::min(rect.XMax(), first.x + size.x),
                              area.YMax());
  if (box.BackgroundRepeat == "no-repeat" || box.BackgroundRepeat == "repeat-x")
    area = core::Rect::MinMax(area.x, std::max(rect.y, first.y), area.XMax(),
                              std::min(rect.YMax(), first.y + size.y));
  if (area.width > 0 && area.height > 0)
    _graphics.DrawPicture(picture, area, {area.x - first.x, area.y - first.y, area.width, area.height});
}

void CssBoxPainter::PaintBorders(const CssBox& box, const core::Rect& rect, bool isFirst, bool isLast) const {
  const CssSides& width = box.Layout->Border;
  if (width.Top + width.Right + width.Bottom + width.Left <= 0) return;
  const PageGraphics::Corners corners = CornersOf(box);
  if (IsRounded(corners) && isFirst && isLast)  // which all sides share
    return _graphics.DrawFrame(rect, width.Top, ColorOf(box.BorderTopColor), corners);

  using core::Vector2;
  const float left = rect.x, top = rect.y, right = rect.XMax(), bottom = rect.YMax();
  const float insideLeft = left + (isFirst ? width.Left : 0),
              insideRight = right - (isLast ? width.Right : 0);
  const float insideTop = top + width.Top, insideBottom = bottom - width.Bottom;
  // The corners go around the side; two of them, inside, meet those of its neighbours.
  const auto draw = [&](const std::string& style, const std::string& colorText, float thickness,
                        const char* darkStyle, const std::array<Vector2, 4>& corners, Vector2 from,
                        Vector2 to) {
    if (!IsShown(style, thickness)) return;
    const core::Color color = ColorOf(colorText);
    if (style == "inset" || style == "outset")
      return _graphics.DrawPolygon(corners, style == darkStyle && !box.IsTag("hr") ? Darker(color) : color);
    _graphics.DrawLine(from, to, thickness, color,
                       style == "dotted"   ? PageGraphics::Dash::Dotted
                       : style == "dashed" ? PageGraphics::Dash::Dashed
                                           : PageGraphics::Dash::Solid);
  };
  const float upper = top + width.Top / 2, lower = bottom - width.Bottom / 2;
  draw(box.BorderTopStyle, box.BorderTopColor, width.Top, "inset",
       {{{left, top}, {right, top}, {insideRight, insideTop}, {insideLeft, insideTop}}}, {left, upper},
       {right, upper});
  draw(box.BorderBottomStyle, box.BorderBottomColor, width.Bottom, "outset",
       {{{insideLeft, insideBottom}, {insideRight, insideBottom}, {right, bottom}, {left, bottom}}},
       {left, lower}, {right, lower});
  if (isFirst)
    draw(box.BorderLeftStyle, box.BorderLeftColor, width.Left, "inset",
         {{{left, top}, {insideLeft, insideTop}, {insideLeft, insideBottom}, {left, bottom}}},
         {left + width.Left / 2, top}, {left + width.Left / 2, bottom});
  if (isLast)
    draw(box.BorderRightStyle, box.BorderRightColor, width.Right, "outset",
         {{{insideRight, insideTop}, {right, top}, {right, bottom}, {insideRight, insideBottom}}},
         {right - width.Right / 2, top}, {right - width.Right / 2, bottom});
}

void CssBoxPainter::PaintWord(const CssPlacedWord& word) const {
  if (word.IsImage()) return PaintImage(word);
  if (!word.Text) return;
  const core::Vector2 place{word.Left + _way.x, word.Top + _way.y};
  const core::Color color = ColorOf(word.OwnerBox->Color, core::Color::Black);
  if (!word.Selected) return _graphics.DrawText(*word.Text, place, color);

  const auto& [startIndex, endIndex, startOffset, endOffset] = *word.Selected;
  const float start = std::max(0.f, startOffset),
              end = endOffset < 0 ? word.Width + word.SpaceAfter : endOffset;
  const core::Rect marked{place.x + start, place.y, end - start, word.Height};
  _graphics.DrawBox(marked, {.From = _selection.Back, .To = _selection.Back}, {});
  _graphics.DrawText(*word.Text, place, color);
  if (!_selection.Fore) return;
  _graphics.PushClip(marked);
  _graphics.DrawText(*word.Text, place, *_selection.Fore);
  _graphics.PopClip();
}

// With a small sign in place of a picture that is on its way, or that can't be had.
void CssBoxPainter::PaintImage(const CssPlacedWord& word) const {
  const CssBoxLayout& layout = *word.OwnerBox->Layout;
  const float above = layout.Border.Top + layout.Padding.Top;
  const core::Rect rect = Moved({word.Left, word.Top + above, word.Width,
                                 word.Height - above - layout.Padding.Bottom - layout.Border.Bottom});
  if (rect.width <= 0 || rect.height <= 0) return;
  constexpr float kSignRoom = 19;
  const bool hasRoom = rect.width > kSignRoom && rect.height > kSignRoom;
  if (layout.Image->Picture) {
    _graphics.DrawPicture(*layout.Image->Picture, rect, layout.Image->Part);
    constexpr float kMostAlpha = 180 / 255.f;  // it shall be seen through the mark
    core::Color mark = _selection.Back;
    mark.a = std::min(mark.a, kMostAlpha);
    if (word.Selected) _graphics.DrawBox(rect, {.From = mark, .To = mark}, {});
  } else if (!layout.Image->IsComplete) {
    if (hasRoom) _graphics.DrawFrame(rect, 1, kLightGray, {});
  } else if (hasRoom && !layout.Video) {
    const core::Rect sign{rect.x + 2, rect.y + 2, 15, 15};
    _graphics.DrawFrame(sign, 1, kLightGray, {});
    _graphics.DrawPolygon({{{sign.x, sign.y},
                            {sign.x + 2, sign.y},
                            {sign.XMax(), sign.YMax()},
                            {sign.XMax() - 2, sign.YMax()}}},
                          kLightGray);
  }
  if (layout.Video) PaintVideo(layout, rect);
}

// Its title, and a sign that it plays.
void CssBoxPainter::PaintVideo(const CssBoxLayout& layout, const core::Rect& rect) const {
  constexpr core::Color kShade{0, 0, 0, 160 / 255.f};
  constexpr float kTitleRoom = 40, kTitleHeight = 24, kInset = 3;
  if (layout.VideoTitle && std::min(rect.width, rect.height) > kTitleRoom) {
    const core::Rect band{rect.x, rect.y, rect.width, kTitleHeight};
    _graphics.DrawBox(band, {.From = kShade, .To = kShade}, {});
    _graphics.PushClip(band);
    _graphics.DrawText(*layout.VideoTitle, {rect.x + kInset, rect.y + kInset}, core::Color::White);
    _graphics.PopClip();
  }
  constexpr core::Vector2 kSign{60, 40}, kSignRoom{70, 50};
  if (rect.width <= kSignRoom.x || rect.height <= kSignRoom.y || layout.Video->Description.LinkUrl.empty())
    return;
  const core::Vector2 corner = rect.Center() - kSign / 2;
  _graphics.DrawBox({corner.x, corner.y, kSign.x, kSign.y}, {.From = kShade, .To = kShade}, {});
  const core::Vector2 tip = corner + core::Vector2{41, 20};
  _graphics.DrawPolygon({corner + core::Vector2{21, 10}, tip, tip, corner + core::Vector2{21, 30}},
                        core::Color::White);
}

void CssBoxPainter::PaintDecoration(const CssBox& box, const core::Rect& rect, bool isFirst,
                                    bool isLast) const {
  constexpr float kUnderline = 0.85f;  // where letters end, of a line's height
  float share = 0;
  if (box.TextDecoration == "underline")
    share = kUnderline;
  else if (box.TextDecoration == "line-through")
    share = 0.5f;
  else if (box.TextDecoration != "overline")
    return;
  const CssSides &border = box.Layout->Border, &padding = box.Layout->Padding;
  const float top = rect.y + border.Top + padding.Top, bottom = rect.YMax() - border.Bottom - padding.Bottom;
  const float y = top + (bottom - top) * share;
  _graphics.DrawLine({rect.x + (isFirst ? border.Left + padding.Left : 0), y},
                     {rect.XMax() - (isLast ? border.Right + padding.Right : 0), y},
                     std::max(1.f, (bottom - top) / 20), ColorOf(box.Color, core::Color::Black),
                     PageGraphics::Dash::Solid);
}

}  // namespace platform
