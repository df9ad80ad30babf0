/*
 * Draws a box tree that has been laid out, one call of PageGraphics after another, so that what is
 * drawn later lies over what came before. PaintPage starts at the root, and PaintBox draws a box's
 * own background, borders and marker, then goes on to its lines or, if it has none, to its child
 * boxes. Inline boxes are drawn line by line in PaintInlineBoxes, with one rectangle for each line
 * that they touch. All positions pass through _scrollOffset, which stays at zero until the root is
 * done and then shifts the fixed boxes.
 */
#include "platform/pages/css_box_painter.h"

#include "engine/core/text.h"
#include "platform/pages/html_document.h"

namespace platform {

namespace {

// Text that can't be read as a colour gives `otherwise`. The callers that draw letters and
// decorations pass black, so that these stay visible.
core::Color ColorOf(const std::string& text, core::Color otherwise = core::Color::Clear) {
  return CssValueParser::TryGetColor(text).value_or(otherwise);
}

bool IsRounded(const PageGraphics::Corners& corners) {
  return std::max({corners.UpperLeft, corners.UpperRight, corners.LowerRight, corners.LowerLeft}) > 0;
}

// The line must have at least one rectangle, as front() is read unchecked. PaintInlineBoxes tests
// this before the call.
core::Rect BoundsOf(const CssLineBox& line) {
  core::Rect all = line.Rectangles.front().second;
  for (const auto& [box, rect] : line.Rectangles) all = Around(all, rect);
  return all;
}

// Halves each channel: (0.8, 0.4, 0.2) becomes (0.4, 0.2, 0.1). The result is opaque, whatever the
// alpha of the given colour.
core::Color Darker(core::Color color) { return {color.r / 2, color.g / 2, color.b / 2, 1}; }

bool IsShown(const std::string& style, float width) {
  return width > 0 && !style.empty() && style != "none" && style != "hidden";
}

// Never gives a negative size: a box 10 wide with borders of 8 on both sides has a width of 0
// inside, not -6.
core::Rect Inside(const core::Rect& rect, const CssSides& border) {
  return {rect.x + border.Left, rect.y + border.Top, std::max(0.f, rect.width - border.Left - border.Right),
          std::max(0.f, rect.height - border.Top - border.Bottom)};
}

// As long as this object lives, nothing is drawn outside the rectangle.
class Clip {
 public:
  // The destructor takes back this one PushClip, also when an exception leaves the scope, so clips
  // stay properly nested.
  Clip(PageGraphics& graphics, const core::Rect& rect) : _graphics(graphics) { graphics.PushClip(rect); }
  ~Clip() { _graphics.PopClip(); }
  // A copy would call PopClip a second time for the same PushClip.
  Clip(const Clip&) = delete;

 private:
  PageGraphics& _graphics;
};

// True if a cell holds no more than white space.
bool IsEmpty(const CssBox& cell) {
  // A cell without child boxes counts as empty too. A child with a tag makes it non-empty, even if
  // that element has no content.
  return std::ranges::all_of(cell.Boxes(), [](const auto& child) {
    return !child->Tag() && child->Boxes().empty() && core::IsBlank(child->Text());
  });
}

// True also for what is inside an absolute box of the same line.
bool IsAbsoluteInLine(const CssBox& box) {
  // Climbs through the parents as long as they are inline. A text within an absolute span gives
  // true; the first box that isn't inline ends the search with false.
  return box.IsInline() &&
         (box.Position == "absolute" || (box.ParentBox() && IsAbsoluteInLine(*box.ParentBox())));
}

constexpr const char* kFailure = "Exception in box paint";
constexpr core::Color kLightGray = core::Color::FromBytes(211, 211, 211),
                      kWhiteSmoke = core::Color::FromBytes(245, 245, 245);

}  // namespace

// One side of a box's border.
struct CssBoxPainter::Side {
  // A view into the box's own style string, so a Side must not outlive the box or a change of its
  // style.
  std::string_view Style;
  core::Color Color;
  float Width = 0;  // 0: the box has no border on this side

  // Styles other than dotted and dashed count as solid here, "inset" and "outset" included.
  PageGraphics::Dash Dash() const {
    return Style == "dotted"   ? PageGraphics::Dash::Dotted
           : Style == "dashed" ? PageGraphics::Dash::Dashed
                               : PageGraphics::Dash::Solid;
  }
  // Lets PaintRoundedBorders find out whether all four sides match in style, colour and width.
  bool operator==(const Side&) const = default;
};

// The page, the graphics and the selection colours are kept by reference, so they must outlive the
// painter.
CssBoxPainter::CssBoxPainter(const HtmlDocument& page, PageGraphics& graphics)
    : _page(page), _graphics(graphics), _selection(page.SelectionColors) {}

// Fixed boxes stay where they are while the page moves under its view.
void CssBoxPainter::PaintPage(const CssBox& root, std::span<const CssBox* const> fixed) {
  Paint(root);
  // Must come after the root is painted, as Moved() and PaintWord would otherwise shift the whole
  // page as well.
  _scrollOffset = _page.ScrollOffset;
  for (const CssBox* box : fixed) Paint(*box);
}

void CssBoxPainter::Paint(const CssBox& box) {
  // Each box gets an attempt of its own, nested in that of the box around it, as PaintChildren
  // comes back here for every child it draws.
  _page.Attempt(HtmlErrorType::Paint, kFailure, [&] { PaintBox(box); });
}

void CssBoxPainter::PaintBox(const CssBox& box) {
  // Returning here also leaves out everything inside the box. Layout is null until the first
  // layout, and all code below relies on it.
  if (box.Display == "none" || box.Visibility != "visible" || !box.Layout) return;
  const CssBoxLayout& layout = *box.Layout;
  const core::Rect bounds = Moved(layout.Bounds());
  // Tests Reach rather than the bounds, because a failed test drops the content along with the box
  // itself.
  if (!_graphics.IsVisible(Moved(layout.Reach))) return;
  if (box.Display == "table-cell" && box.EmptyCells == "hide" && IsEmpty(box)) return;

  // Inline boxes are left to PaintInlineBoxes, which knows their rectangle in each line. A box
  // drawn here is in one piece, so it has both its left and its right border.
  if (!box.IsInline() && bounds.width > 0 && bounds.height > 0) {
    PaintBackground(box, bounds, true);
    PaintBorders(box, bounds, true, true);
  }
  if (layout.Marker) PaintWord(*layout.Marker);
  // Lives until the end of the method, so it cuts the lines and child boxes. The background,
  // borders and marker are already drawn by then and aren't cut.
  std::optional<Clip> clip;
  if (box.CutsContent()) clip.emplace(_graphics, Inside(bounds, layout.Border));
  // Goes through all lines twice, not twice through each line. An absolute box in the first line
  // thus also lies over the words of the last.
  for (const bool areAbsolute : {false, true})  // absolute boxes lie over all others
    for (const CssLineBox& line : layout.LineBoxes) PaintInlineBoxes(line, areAbsolute);
  // The content of a box with lines is drawn through those lines. Going through the children as
  // well would draw it twice.
  if (layout.LineBoxes.empty()) PaintChildren(box);
}

// Absolute children wait for a second round, so that they lie over their siblings. Fixed ones are
// skipped in both, as PaintPage draws them at the end with another offset.
void CssBoxPainter::PaintChildren(const CssBox& box) {
  for (const auto& child : box.Boxes())
    if (child->Position != "absolute" && child->Position != "fixed") Paint(*child);
  for (const auto& child : box.Boxes())
    if (child->Position == "absolute") Paint(*child);
}

void CssBoxPainter::PaintInlineBoxes(const CssLineBox& line, bool areAbsolute) const {
  // The test for an empty list must come first, since BoundsOf needs a rectangle. A line that is
  // out of view is skipped as a whole.
  if (line.Rectangles.empty() || !_graphics.IsVisible(Moved(BoundsOf(line)))) return;
  // Runs an action only in the pass that its box belongs to. Visibility is tested for each box
  // here, because these boxes don't go through PaintBox.
  const auto paint = [&](const CssBox& box, const auto& action) {
    if (box.Visibility == "visible" && IsAbsoluteInLine(box) == areAbsolute)
      _page.Attempt(HtmlErrorType::Paint, kFailure, action);
  };
  // An inline box may be broken over several lines. With three lines, the first has its left
  // border, the last its right border and the middle one neither. Lines are compared by address,
  // so `line` must be the very object that the layout points to, not a copy.
  const auto isFirst = [&](const CssBox& box) { return box.Layout->FirstHostingLineBox == &line; };
  const auto isLast = [&](const CssBox& box) { return box.Layout->LastHostingLineBox == &line; };
  // Outer boxes come after inner ones in the list. They are drawn first, so that the inner ones lie over
  // them.
  for (size_t i = line.Rectangles.size(); i-- > 0;) {
    const CssBox& box = *line.Rectangles[i].first;
    const core::Rect rect = Moved(line.Rectangles[i].second);
    paint(box, [&] {
      PaintBackground(box, rect, isFirst(box));
      PaintBorders(box, rect, isFirst(box), isLast(box));
    });
  }
  // Words follow once all backgrounds of the line are drawn, and decorations follow the words, so
  // that a line through a text lies over its letters.
  for (const CssPlacedWord* word : line.Words) paint(*word->OwnerBox, [&] { PaintWord(*word); });
  for (const auto& rectangle : line.Rectangles) {
    const CssBox& box = *rectangle.first;
    paint(box, [&] { PaintDecoration(box, Moved(rectangle.second), isFirst(box), isLast(box)); });
  }
}

void CssBoxPainter::PaintBackground(const CssBox& box, const core::Rect& rect, bool isFirst) const {
  const core::Color color = ColorOf(box.BackgroundColor);
  // With a gradient, the box is drawn even if its background colour is transparent. Without one,
  // both ends get the same colour, which makes the area plain.
  const bool hasGradient = box.BackgroundGradient != "none";
  if (hasGradient || color.a > 0)
    _graphics.DrawBox(rect,
                      {.From = color,
                       .To = hasGradient ? ColorOf(box.BackgroundGradient) : color,
                       .Degrees = float(CssValueParser::ParseNumber(box.BackgroundGradientAngle, 360))},
                      box.Layout->Corners);
  // Only the first rectangle gets the picture, so a box broken over several lines doesn't show it
  // again in each.
  if (isFirst && box.Layout->Background && box.Layout->Background->Picture) PaintBackgroundImage(box, rect);
}

// Reads positions such as "right bottom". Without such words, the picture is centred, or at the upper left if
// the position contains a 0.
void CssBoxPainter::PaintBackgroundImage(const CssBox& box, const core::Rect& rect) const {
  const render::Texture& picture = *box.Layout->Background->Picture;
  const core::Vector2 size{float(picture.Width()), float(picture.Height())};
  // `room` is what the picture leaves free along one axis. With 200 left, "left" gives 0, "right"
  // 200 and a centred picture 100. The words go before the 0: "right 0" is at the right and at the
  // top. For a picture larger than the box, `room` is negative, and centring lets it stick out
  // equally on both sides.
  const auto place = [&](const char* start, const char* end, float room) {
    const auto says = [&](const char* word) {
      return box.BackgroundPosition.find(word) != std::string::npos;
    };
    return says(start) ? 0 : says(end) ? room : says("0") ? 0 : room / 2;
  };
  const core::Vector2 first{rect.x + place("left", "right", rect.width - size.x),
                            rect.y + place("top", "bottom", rect.height - size.y)};
  // Starts as the whole box and is narrowed to the picture along each axis that doesn't repeat. In
  // a box of 300 by 200 at the origin, a centred picture of 100 by 50 has `first` at (100, 75).
  // With "repeat-x" the area is 300 by 50 at (0, 75).
  core::Rect shown = rect;
  if (box.BackgroundRepeat == "no-repeat" || box.BackgroundRepeat == "repeat-y")
    std::tie(shown.x, shown.width) = std::pair(first.x, size.x);
  if (box.BackgroundRepeat == "no-repeat" || box.BackgroundRepeat == "repeat-x")
    std::tie(shown.y, shown.height) = std::pair(first.y, size.y);
  // Cuts off what sticks out of the box. The part handed to DrawPicture is measured from the
  // picture's corner and may exceed it: in the example it starts at -100 and is 300 wide, which is
  // three pictures side by side.
  const core::Rect area = rect.Intersection(shown);
  if (area.width > 0 && area.height > 0)
    _graphics.DrawPicture(picture, area, {area.x - first.x, area.y - first.y, area.width, area.height});
}

void CssBoxPainter::PaintBorders(const CssBox& box, const core::Rect& rect, bool isFirst, bool isLast) const {
  const CssSides& width = box.Layout->Border;
  if (width.Top + width.Right + width.Bottom + width.Left <= 0) return;
  const auto sideOf = [&](const std::string& style, const std::string& color, float thickness,
                          const char* darkStyle) {
    // "inset" darkens the top and left sides, "outset" the bottom and right ones, which gives the
    // look of depth. A rule ("hr") keeps its plain colour.
    const bool isDark = style == darkStyle && !box.IsTag("hr");
    // A side that isn't shown gets the width 0, by which the drawing code below recognises that it
    // is missing.
    return Side{style, isDark ? Darker(ColorOf(color)) : ColorOf(color),
                IsShown(style, thickness) ? thickness : 0};
  };
  const Side top = sideOf(box.BorderTopStyle, box.BorderTopColor, width.Top, "inset"),
             bottom = sideOf(box.BorderBottomStyle, box.BorderBottomColor, width.Bottom, "outset"),
             left = sideOf(box.BorderLeftStyle, box.BorderLeftColor, isFirst ? width.Left : 0, "inset"),
             right = sideOf(box.BorderRightStyle, box.BorderRightColor, isLast ? width.Right : 0, "outset");
  if (const PageGraphics::Corners& corners = box.Layout->Corners; IsRounded(corners))
    return PaintRoundedBorders(rect, corners, top, bottom, left, right);

  using core::Vector2;
  // Where a box is broken by a line end, that side has no border, so the top and bottom outlines
  // run straight to the edge there instead of being slanted.
  const float insideLeft = rect.x + (isFirst ? width.Left : 0),
              insideRight = rect.XMax() - (isLast ? width.Right : 0);
  const float insideTop = rect.y + width.Top, insideBottom = rect.YMax() - width.Bottom;
  // `corners` are the side's outline. The two inner ones meet those of the neighbouring sides.
  const auto draw = [&](const Side& side, const std::array<Vector2, 4>& corners, Vector2 from, Vector2 to) {
    if (side.Width <= 0) return;
    // Bevelled sides are filled as polygons, whose slanted ends meet at the corners. Others are
    // lines along the middle of the border.
    if (side.Style == "inset" || side.Style == "outset") return _graphics.DrawPolygon(corners, side.Color);
    _graphics.DrawLine(from, to, side.Width, side.Color, side.Dash());
  };
  // Half the width inwards puts the stroke inside the box: with an edge at 10 and a border of 4,
  // the line at 12 covers 10 to 14.
  const float upper = rect.y + width.Top / 2, lower = rect.YMax() - width.Bottom / 2;
  draw(top, {{{rect.x, rect.y}, {rect.XMax(), rect.y}, {insideRight, insideTop}, {insideLeft, insideTop}}},
       {rect.x, upper}, {rect.XMax(), upper});
  draw(bottom,
       {{{insideLeft, insideBottom},
         {insideRight, insideBottom},
         {rect.XMax(), rect.YMax()},
         {rect.x, rect.YMax()}}},
       {rect.x, lower}, {rect.XMax(), lower});
  draw(left, {{{rect.x, rect.y}, {insideLeft, insideTop}, {insideLeft, insideBottom}, {rect.x, rect.YMax()}}},
       {rect.x + width.Left / 2, rect.y}, {rect.x + width.Left / 2, rect.YMax()});
  draw(right,
       {{{insideRight, insideTop},
         {rect.XMax(), rect.y},
         {rect.XMax(), rect.YMax()},
         {insideRight, insideBottom}}},
       {rect.XMax() - width.Right / 2, rect.y}, {rect.XMax() - width.Right / 2, rect.YMax()});
}

// The top and bottom borders also cover the corners. Where one of them is missing, the left and right borders
// do.
void CssBoxPainter::PaintRoundedBorders(const core::Rect& rect, PageGraphics::Corners corners,
                                        const Side& top, const Side& bottom, const Side& left,
                                        const Side& right) const {
  // Four equal solid sides can be drawn as a single frame. All other cases are put together from
  // four lines and four corners.
  if (top == bottom && top == left && top == right && top.Dash() == PageGraphics::Dash::Solid)
    return _graphics.DrawFrame(rect, top.Width, top.Color, corners);

  using core::Vector2;
  // No radius may exceed half of the shorter side, or neighbouring corners would overlap: in a box
  // of 100 by 20, a radius of 30 becomes 10. `corners` is a copy, so the layout keeps its values.
  const float most = std::min(rect.width, rect.height) / 2;
  for (float* radius : {&corners.UpperLeft, &corners.UpperRight, &corners.LowerRight, &corners.LowerLeft})
    *radius = std::min(*radius, most);
  const auto draw = [&](const Side& side, Vector2 from, Vector2 to) {
    if (side.Width > 0) _graphics.DrawLine(from, to, side.Width, side.Color, side.Dash());
  };
  const float upper = rect.y + top.Width / 2, lower = rect.YMax() - bottom.Width / 2,
              first = rect.x + left.Width / 2, last = rect.XMax() - right.Width / 2;
  draw(top, {rect.x + corners.UpperLeft, upper}, {rect.XMax() - corners.UpperRight, upper});
  draw(bottom, {rect.x + corners.LowerLeft, lower}, {rect.XMax() - corners.LowerRight, lower});
  draw(left, {first, rect.y + corners.UpperLeft}, {first, rect.YMax() - corners.LowerLeft});
  draw(right, {last, rect.y + corners.UpperRight}, {last, rect.YMax() - corners.LowerRight});

  // Draws a rounded corner, whose width changes from one side's to the other's.
  const auto turn = [&](Vector2 corner, Vector2 inwards, float radius, const Side& level,
                        const Side& upright) {
    const Side& owner = level.Width > 0 ? level : upright;
    if (owner.Width <= 0 || radius <= 0) return;
    constexpr int steps = 12;
    // The inner edge is an arc with its own reach along each axis. With a radius of 10, a left
    // border of 2 and a top border of 4 it is (8, 6), so the corner is 2 thick where it meets the
    // left side and 4 at the top. Without a left border it is (10, 6), and the corner tapers to
    // nothing there. A border wider than the radius gives 0.
    const Vector2 middle = corner + inwards * radius,
                  inner{std::max(0.f, radius - upright.Width), std::max(0.f, radius - level.Width)};
    // Step 0 is the end at the upright side and step 12 the one at the level side, 7.5 degrees
    // apart each. `inwards` mirrors the arc for the corner in question.
    const auto at = [&](int step, Vector2 reach) {
      const float angle = float(step) / steps * std::numbers::pi_v<float> / 2;
      return middle - Vector2{inwards.x * reach.x * std::cos(angle), inwards.y * reach.y * std::sin(angle)};
    };
    // Leaving out every second piece makes gaps, so a dotted or dashed corner has 6 of the 12
    // pieces.
    for (int i = 0; i < steps; i += owner.Dash() == PageGraphics::Dash::Solid ? 1 : 2)
      _graphics.DrawPolygon(
          {{at(i, {radius, radius}), at(i + 1, {radius, radius}), at(i + 1, inner), at(i, inner)}},
          owner.Color);
  };
  turn(rect.Min(), {1, 1}, corners.UpperLeft, top, left);
  turn({rect.XMax(), rect.y}, {-1, 1}, corners.UpperRight, top, right);
  turn({rect.XMax(), rect.YMax()}, {-1, -1}, corners.LowerRight, bottom, right);
  turn({rect.x, rect.YMax()}, {1, -1}, corners.LowerLeft, bottom, left);
}

void CssBoxPainter::PaintWord(const CssPlacedWord& word) const {
  if (word.IsImage()) return PaintImage(word);
  if (!word.Text) return;
  const core::Vector2 place{word.Left + _scrollOffset.x, word.Top + _scrollOffset.y};
  const core::Color color = ColorOf(word.OwnerBox->Color, core::Color::Black);
  if (!word.Selected) return _graphics.DrawText(*word.Text, place, color);

  // A negative end offset means that the selection goes on past this word. The mark then includes
  // the space after it, so that no gap shows between selected words: a width of 40 with a space of
  // 4 is marked over 44.
  const auto& [startIndex, endIndex, startOffset, endOffset] = *word.Selected;
  const float start = std::max(0.f, startOffset),
              end = endOffset < 0 ? word.Width + word.SpaceAfter : endOffset;
  const core::Rect marked{place.x + start, place.y, end - start, word.Height};
  // The mark comes first, under the letters. The text is then drawn in its own colour and, if
  // there is a colour for selected text, once more in that one, clipped to the mark. Thus a partly
  // selected word changes colour exactly at the mark's edge.
  _graphics.DrawBox(marked, {.From = _selection.Back, .To = _selection.Back}, {});
  _graphics.DrawText(*word.Text, place, color);
  if (!_selection.Fore) return;
  const Clip clip(_graphics, marked);
  _graphics.DrawText(*word.Text, place, *_selection.Fore);
}

// Draws the picture, a frame with a small sign while it is loading, or another sign if it can't be loaded.
void CssBoxPainter::PaintImage(const CssPlacedWord& word) const {
  const CssBoxLayout& layout = *word.OwnerBox->Layout;
  // The word's height includes border and padding, which are taken off above and below: a height
  // of 100 with a border of 1 and a padding of 5 leaves 88, starting 6 lower. The width is used as
  // it is.
  const float above = layout.Border.Top + layout.Padding.Top;
  const core::Rect rect = Moved({word.Left, word.Top + above, word.Width,
                                 word.Height - above - layout.Padding.Bottom - layout.Border.Bottom});
  if (rect.width <= 0 || rect.height <= 0) return;
  constexpr float kSignRoom = 19;
  // Both signs end 17 from the upper left corner, so they fit inside any picture that passes this
  // test.
  const bool hasRoom = rect.width > kSignRoom && rect.height > kSignRoom;
  if (layout.Image->Picture) {
    _graphics.DrawPicture(*layout.Image->Picture, rect, {});
    constexpr float kMaxAlpha = 180 / 255.f;  // the picture must show through the mark
    core::Color mark = _selection.Back;
    mark.a = std::min(mark.a, kMaxAlpha);
    if (word.Selected) _graphics.DrawBox(rect, {.From = mark, .To = mark}, {});
  } else if (!layout.Image->IsComplete || (layout.Video && !layout.Video->IsComplete)) {
    if (hasRoom) {
      _graphics.DrawFrame(rect, 1, kLightGray, {});
      _graphics.DrawFrame({rect.x + 3, rect.y + 3, 13, 14}, 1, kLightGray, {});
    }
  } else if (hasRoom && !layout.Video) {
    const core::Rect sign{rect.x + 2, rect.y + 2, 15, 15};
    _graphics.DrawFrame(sign, 1, kLightGray, {});
    // A thin slanted bar from the upper left to the lower right of the sign.
    _graphics.DrawPolygon({{{sign.x, sign.y},
                            {sign.x + 2, sign.y},
                            {sign.XMax(), sign.YMax()},
                            {sign.XMax() - 2, sign.YMax()}}},
                          kLightGray);
  }
  // Comes last, so that the title and the sign for playing lie over the picture. They are drawn
  // even if there is no picture.
  if (layout.Video) PaintVideo(*word.OwnerBox, rect);
}

// Draws the video's title and a sign for playing, both in proportion to the page's font.
void CssBoxPainter::PaintVideo(const CssBox& box, const core::Rect& rect) const {
  constexpr core::Color kShade{0, 0, 0, 160 / 255.f};
  const CssBoxLayout& layout = *box.Layout;
  // Relative to the default font size: a font twice as large doubles all measures below.
  const float scale = box.ActualFont().Size / RFont().Size;
  const float titleRoom = 40 * scale, inset = 3 * scale,
              titleHeight = float(box.ActualFont().Height()) + 7 * scale;
  if (layout.VideoTitle && std::min(rect.width, rect.height) > titleRoom) {
    const core::Rect band{rect.x, rect.y, rect.width, titleHeight};
    _graphics.DrawBox(band, {.From = kShade, .To = kShade}, {});
    // Cuts a long title at the end of its band. The clip ends with this block, so it doesn't touch
    // the sign for playing.
    const Clip clip(_graphics, band);
    _graphics.DrawText(*layout.VideoTitle, {rect.x + inset, rect.y + inset}, kWhiteSmoke);
  }
  const core::Vector2 sign = core::Vector2{60, 40} * scale, signRoom = core::Vector2{70, 50} * scale;
  if (rect.width <= signRoom.x || rect.height <= signRoom.y || !layout.Video->IsVideo) return;
  const core::Vector2 corner = rect.Center() - sign / 2;
  _graphics.DrawBox({corner.x, corner.y, sign.x, sign.y}, {.From = kShade, .To = kShade}, {});
  // The polygon takes four corners, so the tip is given twice to make a triangle.
  const core::Vector2 tip = corner + core::Vector2{41, 20} * scale;
  _graphics.DrawPolygon(
      {corner + core::Vector2{21, 10} * scale, tip, tip, corner + core::Vector2{21, 30} * scale},
      core::Color::White);
}

void CssBoxPainter::PaintDecoration(const CssBox& box, const core::Rect& rect, bool isFirst,
                                    bool isLast) const {
  constexpr float kUnderline = 0.85f;  // just below the letters, as a share of the line's height
  // Stays 0 for "overline", which puts the line at the top of the content. Any other value that
  // isn't matched draws nothing.
  float share = 0;
  if (box.TextDecoration == "underline")
    share = kUnderline;
  else if (box.TextDecoration == "line-through")
    share = 0.5f;
  else if (box.TextDecoration != "overline")
    return;
  const CssSides &border = box.Layout->Border, &padding = box.Layout->Padding;
  const float top = rect.y + border.Top + padding.Top, bottom = rect.YMax() - border.Bottom - padding.Bottom;
  // For content from 10 to 30, an underline is at 27, a line through the text at 20 and one above
  // it at 10. The thickness is a twentieth of that height, but at least 1.
  const float y = top + (bottom - top) * share;
  // Border and padding are left out only at the true start and end of the box. At a line break,
  // the decoration runs to the edge of the rectangle.
  _graphics.DrawLine({rect.x + (isFirst ? border.Left + padding.Left : 0), y},
                     {rect.XMax() - (isLast ? border.Right + padding.Right : 0), y},
                     std::max(1.f, (bottom - top) / 20), ColorOf(box.Color, core::Color::Black),
                     PageGraphics::Dash::Solid);
}

}  // namespace platform
