#pragma once

#include "platform/pages/css_box.h"
#include "platform/pages/image_load_handler.h"
#include "platform/pages/page_graphics.h"

namespace platform {

class HtmlDocument;

struct CssSides {
  float Top = 0, Right = 0, Bottom = 0, Left = 0;
};

struct CssLineBox;

// A word, or a picture, where it stands on the page.
struct CssPlacedWord {
  CssBox* OwnerBox = nullptr;
  const CssRect* Word = nullptr;  // null: a picture
  std::shared_ptr<const PageText> Text;
  float Left = 0, Top = 0, Width = 0, Height = 0;
  float SpaceAfter = 0;
  // Latin words, and the numbers after them, read from left to right even on a line that reads from the right.
  enum class Reading : uint8_t { AsItsLine, FromLeft, FromRight } Reads = Reading::AsItsLine;

  // The selected part of the word: where it begins and ends, as indices of characters and in pixels from the
  // word's left edge. -1: the selection reaches the word's start or end.
  struct Selection {
    int StartIndex = -1, EndIndex = -1;
    float StartOffset = -1, EndOffset = -1;
  };
  std::optional<Selection> Selected;

  bool IsImage() const { return !Word; }
  bool IsLineBreak() const { return Word && Word->Text == "\n"; }
  float Right() const { return Left + Width; }
  float Bottom() const { return Top + Height; }
};

// One line of a block.
struct CssLineBox {
  std::vector<CssPlacedWord*> Words;
  std::vector<std::pair<CssBox*, core::Rect>> Rectangles;  // where each inline box is on this line
  float Right = 0;  // where the last inline box with a right margin, border or padding ends
};

// What layout finds out about a box, all in pixels.
struct CssBoxLayout {
  CssSides Margin, Border, Padding;
  PageGraphics::Corners Corners;
  float WordSpacing = 0, CollapsedMarginTop = 0;

  core::Vector2 Location, Size;  // with its borders and paddings
  float ContentHeight = 0;       // what Size.y would be if its style didn't ask for more
  core::Rect Reach;              // its bounds, and what sticks out of them
  float Right() const { return Location.x + Size.x; }
  float Bottom() const { return Location.y + Size.y; }
  void SetRight(float right) { Size.x = right - Location.x; }
  void SetBottom(float bottom) { Size.y = bottom - Location.y; }
  core::Rect Bounds() const { return {Location.x, Location.y, Size.x, Size.y}; }
  float ClientLeft() const { return Location.x + Border.Left + Padding.Left; }
  float ClientRight() const { return Right() - Border.Right - Padding.Right; }
  float ClientTop() const { return Location.y + Border.Top + Padding.Top; }
  float ClientBottom() const { return Bottom() - Border.Bottom - Padding.Bottom; }
  float ClientWidth() const { return ClientRight() - ClientLeft(); }

  std::vector<CssPlacedWord> Words;    // the box's own; measured once
  std::list<CssLineBox> LineBoxes;     // of a block that has words in it
  std::vector<core::Rect> Rectangles;  // of an inline box, one on each of its lines
  const CssLineBox *FirstHostingLineBox = nullptr, *LastHostingLineBox = nullptr;

  std::optional<CssRect> MarkerText;  // of a list's item
  std::optional<CssPlacedWord> Marker;
  std::optional<CssPlacedWord> Filler;  // of an inline box that has a size, but no words
  const HtmlImage *Image = nullptr, *Background = nullptr;
  const HtmlVideo* Video = nullptr;
  std::shared_ptr<const PageText> VideoTitle;
};

// For printing: words aren't split between pages, nor are table rows whose style forbids it. If Height is 0,
// there is only one page.
struct CssPages {
  float Height = 0, MarginTop = 0;
};

// Gives the boxes of a page their places. Inline boxes must not hold blocks: see DomParser::CorrectNesting.
class CssLayoutEngine {
 public:
  CssLayoutEngine(const HtmlDocument& page, const PageGraphics& graphics, const CssValueParser& values,
                  ImageLoadHandler& images);

  // Returns the page's size. If `width` is 0, the page is as wide as its longest line.
  core::Vector2 PerformLayout(CssBox& root, float width);

 private:
  friend class CssLayoutEngineTable;
  void Prepare(CssBox& box);
  void PrepareBox(CssBox& box);
  void HideBrokenBox(CssBox& box, const std::exception& error) const;
  void LoadImages(CssBox& box) const;
  void ResolveSides(CssBox& box) const;
  std::shared_ptr<const PageText> Measure(const std::string& word, const CssBox& box,
                                          CssPlacedWord::Reading reads) const;
  float Length(const std::string& length, float hundredPercent, const CssBox& box) const;
  float HeightOf(const CssBox& box) const;  // the one set by its style, or 0

  void LayOut(CssBox& box);
  void LayOutBox(CssBox& box);
  void LayOutBlock(CssBox& box);
  void LayOutRule(CssBox& rule);
  void LayOutTable(CssBox& table);
  float MarginTopCollapse(CssBox& box, const CssBox* previous) const;
  void PlaceMarker(CssBox& item);

  // The width of a box's content: with one word per line, and without any line break.
  struct ContentWidth {
    float Least = 0, Most = 0;
  };
  ContentWidth GetMinMaxWidth(const CssBox& box) const;
  core::Vector2 CellSpacing(const CssBox& box) const;  // `box` is a table or a part of one
  float DistanceToNextPage(float top, float bottom) const;

  struct Flow;
  void CreateLineBoxes(CssBox& block);
  void FlowBox(Flow& flow, CssBox& box) const;
  void Widen(Flow& flow, CssBox& box, float left, size_t firstWord) const;
  void FlowWord(Flow& flow, CssBox& box, CssPlacedWord& word) const;
  static void BreakLine(Flow& flow);
  // `room` is the available width, if known.
  void MeasurePicture(CssPlacedWord& word, std::optional<float> room) const;

  const HtmlDocument& _page;
  const PageGraphics& _graphics;
  const CssValueParser& _values;
  ImageLoadHandler& _images;
  const CssPages _pages;
  bool _breaksPages = true;         // whether words may move to the next page
  bool _hasWordsFromRight = false;  // such as Arabic ones
  core::Vector2 _pageSize;
  std::vector<CssBox*> _fixed;
};

const CssBox& ContainingBlock(const CssBox& box);  // for the root, the root itself
void MoveBox(CssBox& box, core::Vector2 way);      // with everything in it
void MoveContent(CssBox& box, core::Vector2 way);  // without the box

inline core::Rect Around(const core::Rect& one, const core::Rect& other) {
  return core::Rect::MinMax(core::Min(one.Min(), other.Min()), core::Max(one.Max(), other.Max()));
}

}  // namespace platform
