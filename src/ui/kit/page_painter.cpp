/*
 * Turns the drawing calls of a page into calls to the game's painter. The page's y grows downwards
 * from its upper left corner and the painter's grows upwards, so positions are flipped around
 * _origin, by Place for rectangles and directly for points. Measure creates the laid-out text that
 * DrawText later draws.
 */
#include "ui/kit/page_painter.h"

#include "engine/ui/painter.h"
#include "engine/ui/text_layout.h"
#include "ui/kit/page_looks.h"

namespace ui {

using core::Rect;
using core::Vector2;
using platform::PageText;
using platform::RFont;

namespace {

struct LaidOutText final : PageText {
  // The base class is initialized before Layout, so the size is read before the layout is moved
  // away.
  explicit LaidOutText(TextLayout layout) : PageText(layout.Size().x), Layout(std::move(layout)) {}
  const TextLayout Layout;
};

std::array<float, 4> RadiiOf(const platform::PageGraphics::Corners& corners) {
  return {corners.UpperLeft, corners.UpperRight, corners.LowerLeft, corners.LowerRight};
}

}  // namespace

float PagePainter::LineHeight(const RFont& font) const { return float(font.Height()) * Font::LineHeight; }

std::shared_ptr<const PageText> PagePainter::Measure(const std::string& text, const RFont& font) const {
  // Without limits on its size, the text is never wrapped here.
  constexpr float infinite = std::numeric_limits<float>::infinity();
  const TextStyle style{
      .font = &GamePageFonts().GetFont(font), .size = float(font.Height()), .align = Align::Left};
  return std::make_shared<LaidOutText>(
      TextLayout({.text = text, .tags = false}, style, {infinite, infinite}));
}

Rect PagePainter::Place(const Rect& rect) const {
  // With the origin at (10, 500), a rectangle at (20, 30) that is 40 high gets x = 30 and y = 500
  // - 70 = 430, its lower edge.
  return {_origin.x + rect.x, _origin.y - rect.YMax(), rect.width, rect.height};
}

bool PagePainter::IsVisible(const Rect& rect) const { return !_painter->IsClippedAway(Place(rect)); }
void PagePainter::PushClip(const Rect& rect) { _painter->PushClip(Place(rect)); }
void PagePainter::PopClip() { _painter->PopClip(); }

void PagePainter::DrawBox(const Rect& rect, const Fill& fill, const Corners& corners) {
  _painter->smoothsCorners = SmoothsCorners;
  _painter->Box(Place(rect), RadiiOf(corners), ui::Fill(fill.From, fill.To, 90 - fill.Degrees));
  // The painter is shared with whatever is drawn next, so the flag must not stay changed.
  _painter->smoothsCorners = true;
}

void PagePainter::DrawFrame(const Rect& rect, float width, core::Color color, const Corners& corners) {
  _painter->smoothsCorners = SmoothsCorners;
  _painter->Outline(Place(rect), RadiiOf(corners), width, color);
  _painter->smoothsCorners = true;
}

// `from` must be the left or upper end of a horizontal or vertical line.
void PagePainter::DrawLine(Vector2 from, Vector2 to, float width, core::Color color, Dash dash) {
  const Vector2 way = to - from;
  const float length = std::max(way.x, way.y);
  if (length <= 0) return;
  constexpr float kMaxMarks = 1000;  // with more marks, a line looks solid
  float mark = width * (dash == Dash::Dotted ? 1 : 3);
  // A solid line is a single mark as long as the line. A width of 0 also ends up here, which keeps
  // the loop from advancing by 0 forever. A dashed line of width 2 has marks and gaps of 6, a
  // dotted one of 2.
  if (dash == Dash::Solid || length > mark * kMaxMarks) mark = length;
  for (float at = 0; at < length; at += mark * 2) {
    const float end = std::min(length, at + mark);
    const Rect rect = way.x > way.y ? Rect{from.x + at, from.y - width / 2, end - at, width}
                                    : Rect{from.x - width / 2, from.y + at, width, end - at};
    _painter->Box(Place(rect), {}, color);
  }
}

void PagePainter::DrawText(const PageText& text, Vector2 place, core::Color color) {
  // The cast holds only for texts that came from Measure of this class.
  const TextLayout& layout = static_cast<const LaidOutText&>(text).Layout;
  const Vector2 middle = place + layout.Size() / 2;
  _painter->Draw(layout, {_origin.x + middle.x, _origin.y - middle.y}, TextLook{.fill = color});
}

void PagePainter::DrawPolygon(const std::array<Vector2, 4>& corners, core::Color color) {
  Quad quad;
  // A Quad lists its corners row by row, while `corners` goes around.
  for (size_t i = 0; const size_t from : {3, 2, 0, 1})
    quad.corners[i++] = {_origin.x + corners[from].x, _origin.y - corners[from].y};
  quad.colors.fill(color);
  _painter->Draw(quad);
}

void PagePainter::DrawPicture(const render::Texture& picture, const Rect& rect, const Rect& part) {
  const Vector2 size{float(picture.Width()), float(picture.Height())};
  const Rect all{0, 0, 1, 1};
  // `part` is in pixels from the top, the share in fractions from the bottom. For a picture of 100
  // x 200, the part {0, 0, 50, 50} becomes {0, 0.75, 0.5, 0.25}. A part without width stands for
  // the whole picture.
  const Rect share{part.x / size.x, 1 - part.YMax() / size.y, part.width / size.x, part.height / size.y};
  _painter->Draw(Place(rect), Picture{&picture, part.width > 0 ? share : all});
}

}  // namespace ui
