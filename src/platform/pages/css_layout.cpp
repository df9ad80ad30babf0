#include "platform/pages/css_layout.h"

#include "engine/core/text.h"
#include "engine/core/utf8.h"
#include "platform/pages/html_document.h"
#include "platform/pages/list_numbering.h"

namespace platform {

using core::Vector2;

namespace {

bool IsOneOf(std::string_view text, std::initializer_list<std::string_view> names) {
  return std::ranges::find(names, text) != names.end();
}
bool IsNone(const CssBox& box) { return box.Display == "none"; }
bool IsBlockLike(const CssBox& box) {
  return IsOneOf(box.Display, {"block", "list-item", "table", "inline-table", "table-cell", "table-caption"});
}
bool HasLength(std::string_view length) { return !IsOneOf(length, {"", "auto", "none"}); }

bool IsZero(const std::string& length) {
  const CssLength read(length);
  return HasLength(length) && !read.HasError && read.Number == 0;
}

bool ContainsInlinesOnly(const CssBox& box) {
  return std::ranges::all_of(
      box.Boxes(), [](const auto& child) { return child->IsInline() || !child->IsLaidOutInParent(); });
}

// False for boxes that don't affect the places of others.
bool IsInFlow(const CssBox& box) { return box.IsLaidOutInParent() && box.Position != "absolute"; }

// Returns the box above, or null if there is none.
const CssBox* GetPreviousSibling(const CssBox& box) {
  if (!box.ParentBox()) return nullptr;
  const CssBox* previous = nullptr;
  for (const auto& sibling : box.ParentBox()->Boxes()) {
    if (sibling.get() == &box) break;
    if (IsInFlow(*sibling)) previous = sibling.get();
  }
  return previous;
}

const CssBox* LastChild(const CssBox& box) {
  const CssBox* last = nullptr;
  for (const auto& child : box.Boxes())
    if (IsInFlow(*child)) last = child.get();
  return last;
}

std::string MarkerOf(const CssBox& item) {
  const std::string style = core::utf8::ToLower(item.ListStyleType);
  if (style == "disc") return "•";
  if (style == "circle") return "o";
  if (style == "square") return "♠";
  const CssBox& list = *item.ParentBox();
  const bool isReversed = !list.GetAttribute("reversed").empty();
  const auto isItem = [](const auto& box) { return box->Display == "list-item"; };
  const int step = isReversed ? -1 : 1;
  int index = core::ParseNumber<int>(list.GetAttribute("start"))
                  .value_or(isReversed ? int(std::ranges::count_if(list.Boxes(), isItem)) : 1);
  for (const auto& sibling : list.Boxes()) {
    if (sibling.get() == &item) break;
    if (isItem(sibling)) index += step;
  }
  const std::string number = std::to_string(index);
  if (style == "decimal") return number + ".";
  if (style == "decimal-leading-zero") return (number.size() == 1 ? "0" : "") + number + ".";
  return ConvertToAlphaNumber(index, style) + ".";
}

using Reading = CssPlacedWord::Reading;

// Returns how a letter reads, and AsItsLine for digits and signs.
Reading ReadingOf(char32_t c) {
  const auto isIn = [c](char32_t first, char32_t last) { return c >= first && c <= last; };
  if (isIn(0x590, 0x8FF) || isIn(0xFB1D, 0xFDFF) || isIn(0xFE70, 0xFEFC)) return Reading::FromRight;
  const bool isLetter = isIn('A', 'Z') || isIn('a', 'z') || (isIn(0xC0, 0x58F) && c != U'×' && c != U'÷');
  return isLetter ? Reading::FromLeft : Reading::AsItsLine;
}

// Everything from a Latin word to the last Latin word or number before the next Arabic word reads from left
// to right.
void FindReadings(std::vector<CssPlacedWord>& words) {
  const size_t none = words.size();
  size_t next = none;  // the word after the latest run of this kind; none: there is no run
  for (size_t i = 0; i < words.size(); ++i) {
    const std::u32string letters = core::utf8::Characters(words[i].Word->Text);
    const auto letter =
        std::ranges::find_if(letters, [](char32_t c) { return ReadingOf(c) != Reading::AsItsLine; });
    const bool isNumber = std::ranges::any_of(letters, [](char32_t c) { return c >= '0' && c <= '9'; });
    if (letter != letters.end() && ReadingOf(*letter) == Reading::FromRight) {
      words[i].Reads = Reading::FromRight;
      next = none;
    } else if (letter != letters.end() || (isNumber && next != none)) {
      for (next = std::min(next, i); next <= i; ++next) words[next].Reads = Reading::FromLeft;
    }
  }
}

core::Rect FindReach(const CssBox& box) {
  CssBoxLayout& layout = *box.Layout;
  core::Rect reach = layout.Bounds();
  const auto add = [&](const core::Rect& rect) {
    if (rect.width <= 0 || rect.height <= 0) return;
    reach = reach.width > 0 && reach.height > 0 ? Around(reach, rect) : rect;  // table rows have no size
  };
  const auto addWord = [&](const CssPlacedWord& word) {
    add({word.Left, word.Top, word.Width, word.Height});
  };
  if (layout.Marker) addWord(*layout.Marker);
  for (const CssLineBox& line : layout.LineBoxes) {
    for (const CssPlacedWord* word : line.Words) addWord(*word);
    for (const auto& [inside, rect] : line.Rectangles) add(rect);
  }
  if (layout.LineBoxes.empty())
    for (const auto& child : box.Boxes())
      if (child->IsLaidOutInParent()) add(FindReach(*child));
  return layout.Reach = reach;
}

}  // namespace

const CssBox& ContainingBlock(const CssBox& box) {
  const CssBox* around = &box;
  while (around->ParentBox()) {
    around = around->ParentBox();
    if (IsOneOf(around->Display, {"block", "list-item", "table", "table-cell", "table-caption"})) break;
  }
  return *around;
}

float CssLayoutEngine::Length(const std::string& length, float hundredPercent, const CssBox& box) const {
  return float(
      _values.ParseLength(length, {.hundredPercent = hundredPercent, .emFactor = box.ActualFont().Height()}));
}
float CssLayoutEngine::HeightOf(const CssBox& box) const {
  return HasLength(box.Height) ? Length(box.Height, box.Layout->Size.y, box) : 0;
}

std::shared_ptr<const PageText> CssLayoutEngine::Measure(const std::string& word, const CssBox& box,
                                                         CssPlacedWord::Reading reads) const {
  // The mark puts a full stop or a bracket on the side where right-to-left readers expect it.
  constexpr const char* kFromRightMark = "\u200F";
  const bool isMarked = box.Direction == "rtl" && reads != Reading::FromLeft;
  return _graphics.Measure(isMarked ? kFromRightMark + word : word, box.ActualFont());
}

void CssLayoutEngine::ResolveSides(CssBox& box) const {
  CssBoxLayout& layout = *box.Layout;
  const auto length = [&](const std::string& text) { return Length(text, layout.Size.x, box); };
  const auto border = [&](const std::string& width, const std::string& style) -> float {
    if (IsOneOf(style, {"", "none", "hidden"})) return 0;
    if (width == "thin") return 1;
    return width == "medium" ? 2 : width == "thick" ? 4 : std::abs(Length(width, 1, box));
  };
  layout.Margin = {length(box.MarginTop), length(box.MarginRight), length(box.MarginBottom),
                   length(box.MarginLeft)};
  if (box.Direction == "rtl" && (box.IsTag("ul") || box.IsTag("ol")))  // list marks are on the right
    std::swap(layout.Margin.Left, layout.Margin.Right);
  layout.Padding = {length(box.PaddingTop), length(box.PaddingRight), length(box.PaddingBottom),
                    length(box.PaddingLeft)};
  const auto radius = [&](const std::string& text) { return Length(text, 0, box); };
  layout.Corners = {radius(box.CornerNwRadius), radius(box.CornerNeRadius), radius(box.CornerSeRadius),
                    radius(box.CornerSwRadius)};
  layout.Border = {
      border(box.BorderTopWidth, box.BorderTopStyle), border(box.BorderRightWidth, box.BorderRightStyle),
      border(box.BorderBottomWidth, box.BorderBottomStyle), border(box.BorderLeftWidth, box.BorderLeftStyle)};
}

void CssLayoutEngine::LoadImages(CssBox& box) const {
  CssBoxLayout& layout = *box.Layout;
  const HtmlAttributes& attributes = box.Tag() ? box.Tag()->Attributes : HtmlAttributes();
  if (box.BackgroundImage != "none")
    layout.Background = &_images.LoadImage(box.BackgroundImage, attributes, true);
  std::string source = box.Content == "normal" ? box.Src() : box.Content;
  if (box.IsTag("iframe")) {
    layout.Video = &_images.LoadVideo(source);
    const VideoDescription& video = layout.Video->Description;
    source = video.ImageUrl;
    if (box.Width == "auto" && !video.Width.empty()) box.Width = video.Width;
    if (box.Height == "auto" && !video.Height.empty()) box.Height = video.Height;
    constexpr float kTitle = 9 / 11.f;  // the title's font size, as a share of the page's
    if (!video.Title.empty() && !layout.VideoTitle)
      layout.VideoTitle =
          _graphics.Measure(video.Title, {.Family = "arial", .Size = kTitle * box.ActualFont().Size});
  } else if (!box.IsTag("img")) {
    return;
  }
  layout.Image = &_images.LoadImage(source, attributes);
  const bool isComplete = layout.Video ? layout.Video->IsComplete : true;
  if (isComplete && layout.Image->IsComplete && !layout.Image->Picture) box.SetErrorBorder();
}

CssLayoutEngine::CssLayoutEngine(const HtmlDocument& page, const PageGraphics& graphics,
                                 const CssValueParser& values, ImageLoadHandler& images)
    : _page(page), _graphics(graphics), _values(values), _images(images), _pages(page.Pages) {}

// Hides a box whose layout has failed.
void CssLayoutEngine::HideBrokenBox(CssBox& box, const std::exception& error) const {
  box.Display = "none";
  _page.ReportError(HtmlErrorType::Layout, std::string("Exception in box layout: ") + error.what());
}

void CssLayoutEngine::Prepare(CssBox& box) {
  if (IsNone(box)) return;
  try {
    PrepareBox(box);
  } catch (const std::exception& error) {
    HideBrokenBox(box, error);
  }
}

// Words are measured only once, for all layouts.
void CssLayoutEngine::PrepareBox(CssBox& box) {
  if (!box.Layout) {
    box.Layout = std::make_shared<CssBoxLayout>();
    CssBoxLayout& layout = *box.Layout;
    const RFont& font = box.ActualFont();
    // Measured between letters, as a space alone might have no width.
    layout.WordSpacing = _graphics.Measure("n n", font)->Width - _graphics.Measure("nn", font)->Width;
    // A text uses its element's `word-spacing`. The value counts twice, once as a length and once as a font
    // size, because existing pages rely on that.
    const CssBox& element = box.Text().empty() || !box.ParentBox() ? box : *box.ParentBox();
    if (element.WordSpacing != "normal")
      layout.WordSpacing += Length(element.WordSpacing, 1, box) +
                            float(_values.ParseLength(element.WordSpacing, {.isFontSize = true}));
    for (const CssRect& word : box.Words())
      layout.Words.push_back({.OwnerBox = &box,
                              .Word = &word,
                              .Height = _graphics.LineHeight(font),
                              .SpaceAfter = word.HasSpaceAfter ? layout.WordSpacing : 0});
    FindReadings(layout.Words);
    for (CssPlacedWord& word : layout.Words) {
      if (word.IsLineBreak()) continue;
      const std::string& text = word.Word->Text;
      word.Text = Measure(text, box, word.Reads);
      word.Width =
          core::IsBlank(text) ? float(core::utf8::Length(text)) * layout.WordSpacing : word.Text->Width;
    }
    if (box.IsImage()) layout.Words.push_back({.OwnerBox = &box, .SpaceAfter = layout.WordSpacing});
  }
  CssBoxLayout& layout = *box.Layout;
  _hasWordsFromRight =
      _hasWordsFromRight || std::ranges::count(layout.Words, Reading::FromRight, &CssPlacedWord::Reads) > 0;
  layout.Location = layout.Size = {};
  layout.CollapsedMarginTop = 0;
  layout.LineBoxes.clear();
  layout.Rectangles.clear();
  layout.FirstHostingLineBox = layout.LastHostingLineBox = nullptr;
  layout.Filler.reset();
  if (box.Position == "fixed") _fixed.push_back(&box);
  LoadImages(box);
  ResolveSides(box);
  if (box.IsImage()) MeasurePicture(layout.Words.front(), {});  // tables need its size before their layout
  for (const auto& child : box.Boxes()) Prepare(*child);
}

Vector2 CssLayoutEngine::PerformLayout(CssBox& root, float width) {
  _pageSize = {};
  Prepare(root);
  if (IsNone(root)) return {};
  root.Layout->Size.x = width > 0 ? width : std::ceil(GetMinMaxWidth(root).Most);
  LayOut(root);
  FindReach(root);
  const Vector2 pageSize = _pageSize;
  _breaksPages = false;
  for (CssBox* box : _fixed) {
    if (IsNone(*box)) continue;
    LayOut(*box);
    FindReach(*box);
  }
  return pageSize;
}

void CssLayoutEngine::LayOut(CssBox& box) {
  try {
    LayOutBox(box);
  } catch (const std::exception& error) {
    HideBrokenBox(box, error);
  }
}

void CssLayoutEngine::LayOutBox(CssBox& box) {
  CssBoxLayout& layout = *box.Layout;
  if (box.IsTag("hr"))
    LayOutRule(box);
  else if (IsBlockLike(box))
    LayOutBlock(box);
  layout.ContentHeight = layout.Size.y;
  const float height = HeightOf(box);
  const bool isCut = box.CutsContent() && (height > 0 || IsZero(box.Height));
  layout.Size.y = isCut ? height : std::max(layout.Size.y, height);
  if (box.Display == "list-item" && box.ListStyleType != "none") PlaceMarker(box);
  _pageSize = {std::max(_pageSize.x, layout.Right()), std::max(_pageSize.y, layout.Bottom())};
}

void CssLayoutEngine::LayOutBlock(CssBox& box) {
  CssBoxLayout& layout = *box.Layout;
  const CssBoxLayout& around = *ContainingBlock(box).Layout;
  if (!IsOneOf(box.Display, {"table-cell", "table-caption"})) {  // the table has placed these
    float width = around.ClientWidth();
    if (box.Width == "fit-content")
      width = std::min(width, GetMinMaxWidth(box).Most + layout.Margin.Left + layout.Margin.Right);
    else if (box.Display != "table" && HasLength(box.Width))
      width = Length(box.Width, width, box);
    layout.Size.x = width;
    ResolveSides(box);
    layout.Size.x = width - layout.Margin.Left - layout.Margin.Right;

    if (box.Position == "fixed") {
      const CssCanvas& view = _values.Canvas();
      layout.Location = {Length(box.Left, float(view.Width), box), Length(box.Top, float(view.Height), box)};
    } else {
      const CssBox* const previous = GetPreviousSibling(box);
      const float above = previous ? previous->Layout->Bottom()
                                   : (box.ParentBox() ? box.ParentBox()->Layout->ClientTop() : 0);
      layout.Location = {around.ClientLeft() + layout.Margin.Left, above + MarginTopCollapse(box, previous)};
    }
    layout.Size.y = 0;
  }
  if (IsOneOf(box.Display, {"table", "inline-table"})) return LayOutTable(box);
  if (ContainsInlinesOnly(box)) return CreateLineBoxes(box);

  for (const auto& child : box.Boxes())
    if (child->IsLaidOutInParent()) LayOut(*child);
  // If the box is the last one in a parent without a lower margin, the last child's margin counts as a part
  // of the box.
  const CssBox* const last = LastChild(box);
  const CssBox* const parent = box.ParentBox();
  float margin = 0;
  if (last && parent && LastChild(*parent) == &box && parent->Layout->Margin.Bottom < 0.1f) {
    margin = last->Layout->Margin.Bottom;
    if (box.Height == "auto") margin = std::max(margin, layout.Margin.Bottom);
  }
  const float end = last ? last->Layout->Bottom() : layout.ClientTop();
  layout.SetBottom(std::max(layout.Bottom(), end + margin + layout.Padding.Bottom + layout.Border.Bottom));
}

float CssLayoutEngine::MarginTopCollapse(CssBox& box, const CssBox* previous) const {
  CssBoxLayout& layout = *box.Layout;
  float margin = layout.Margin.Top;
  if (previous) {
    margin = layout.CollapsedMarginTop = std::max(previous->Layout->Margin.Bottom, margin);
  } else if (box.ParentBox()) {
    const CssBoxLayout& parent = *box.ParentBox()->Layout;
    const float between =
        std::max({layout.Padding.Top, layout.Padding.Bottom, parent.Padding.Top, parent.Padding.Bottom});
    if (between < 0.1f)
      margin = std::max(0.f, margin - std::max(parent.Margin.Top, parent.CollapsedMarginTop));
  }
  return margin < 0.1f && box.IsTag("hr") ? float(box.ActualFont().Height()) * 1.1f : margin;
}

void CssLayoutEngine::LayOutRule(CssBox& rule) {
  CssBoxLayout& layout = *rule.Layout;
  const CssBoxLayout& around = *ContainingBlock(rule).Layout;
  const CssBox* const previous = GetPreviousSibling(rule);
  const float above = previous ? previous->Layout->Bottom() : rule.ParentBox()->Layout->ClientTop();
  layout.Location = {around.ClientLeft() + layout.Margin.Left, above + MarginTopCollapse(rule, previous)};
  layout.Size.x = around.ClientWidth() - layout.Margin.Left - layout.Margin.Right;
  if (HasLength(rule.Width)) layout.Size.x = Length(rule.Width, layout.Size.x, rule);
  constexpr float kThin = 2;
  const float height = HeightOf(rule);
  const auto borders = [&] { return layout.Border.Top + layout.Border.Bottom; };
  if (height <= kThin && borders() <= 0) {  // otherwise the rule would be invisible
    rule.BorderTopStyle = rule.BorderBottomStyle = "solid";
    rule.BorderTopWidth = rule.BorderBottomWidth = "1px";
    ResolveSides(rule);
  }
  const bool isLine = height > 0 && height < kThin && borders() <= kThin && layout.Border.Top > 0;
  if (isLine) layout.Border = {.Top = layout.Border.Top};
  layout.Size.y =
      std::max({height, borders(), isLine ? 0 : kThin}) + layout.Padding.Top + layout.Padding.Bottom;
}

void CssLayoutEngine::PlaceMarker(CssBox& item) {
  CssBoxLayout& layout = *item.Layout;
  constexpr float kGap = 5;
  if (!layout.Marker) {
    layout.MarkerText = CssRect{MarkerOf(item)};
    const auto text = Measure(layout.MarkerText->Text, item, Reading::AsItsLine);
    layout.Marker = CssPlacedWord{.OwnerBox = &item,
                                  .Word = &*layout.MarkerText,
                                  .Text = text,
                                  .Width = text->Width,
                                  .Height = _graphics.LineHeight(item.ActualFont())};
  }
  layout.Marker->Left =
      item.Direction == "rtl" ? layout.Right() + kGap : layout.Location.x - layout.Marker->Width - kGap;
  layout.Marker->Top = layout.Location.y + layout.Padding.Top;
}

CssLayoutEngine::ContentWidth CssLayoutEngine::GetMinMaxWidth(const CssBox& box) const {
  const CssBoxLayout& layout = *box.Layout;
  const float spacing = box.Display == "table-row" ? CellSpacing(box).x : 0;
  ContentWidth width, line, cells{spacing, spacing};  // table cells stand side by side
  const auto endLine = [&] {
    width.Most = std::max(width.Most, line.Most);
    if (box.WhiteSpace == "nowrap") width.Least = std::max(width.Least, line.Least);
    line = {};
  };
  // A picture whose width is a percentage fits into any room.
  const bool fits =
      box.IsImage() && (CssLength(box.Width).IsPercentage || CssLength(box.MaxWidth).IsPercentage);
  for (const CssPlacedWord& word : layout.Words) {
    const float least = fits ? 0 : word.Width, space = &word == &layout.Words.back() ? 0 : word.SpaceAfter;
    width.Least = std::max(width.Least, least);
    line.Least += least + space;
    line.Most += word.Width + space;
  }
  for (const auto& child : box.Boxes()) {
    if (!child->IsLaidOutInParent()) continue;
    const CssSides& margin = child->Layout->Margin;
    ContentWidth inside = GetMinMaxWidth(*child);
    if (child->Display == "table-cell") {
      cells.Least += inside.Least + spacing;
      cells.Most += inside.Most + spacing;
    }
    inside.Least += margin.Left + margin.Right;
    inside.Most += margin.Left + margin.Right;
    width.Least = std::max(width.Least, inside.Least);
    if (child->IsInline()) {
      const float space = line.Most > 0 && inside.Most > 0 ? layout.WordSpacing : 0;
      line.Least += space + inside.Least;
      line.Most += space + inside.Most;
    } else if (child->Display != "table-cell") {
      endLine();
      width.Most = std::max(width.Most, inside.Most);
    }
  }
  endLine();
  const float sides = layout.Border.Left + layout.Padding.Left + layout.Padding.Right + layout.Border.Right,
              own = box.IsImage() ? 0 : Length(box.Width, 0, box);
  width = {std::max(width.Least, cells.Least) + sides, std::max(width.Most, cells.Most) + sides};
  return {box.IsInline() ? std::max(width.Least, own) : width.Least, std::max(width.Most, own)};
}

// Returns by how much something must move down so that it isn't split between two pages.
float CssLayoutEngine::DistanceToNextPage(float top, float bottom) const {
  if (bottom - top >= _pages.Height) return 0;
  const float above = std::fmod(top - _pages.MarginTop, _pages.Height),
              below = std::fmod(bottom - _pages.MarginTop, _pages.Height);
  return above > below ? _pages.Height - above + 1 : 0;
}

void MoveBox(CssBox& box, Vector2 way) {
  if (IsNone(box)) return;
  CssBoxLayout& layout = *box.Layout;
  const auto move = [way](CssPlacedWord& word) {
    word.Left += way.x;
    word.Top += way.y;
  };
  std::ranges::for_each(layout.Words, move);
  if (layout.Marker) move(*layout.Marker);
  if (layout.Filler) move(*layout.Filler);
  for (core::Rect& rect : layout.Rectangles) rect = rect.Moved(way);
  layout.Location += way;
  MoveContent(box, way);
}

void MoveContent(CssBox& box, Vector2 way) {
  for (CssLineBox& line : box.Layout->LineBoxes)
    for (auto& [inside, rect] : line.Rectangles) rect = rect.Moved(way);
  for (const auto& child : box.Boxes()) MoveBox(*child, way);
}

}  // namespace platform
