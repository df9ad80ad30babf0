#include "engine/core/text.h"
#include "platform/pages/css_layout.h"

// How words flow into lines.
namespace platform {

using core::Vector2;

// Where the next word would stand.
struct CssLayoutEngine::Flow {
  const CssBox& Block;
  float StartX, LimitRight;
  float X, Y, MaxBottom;
  CssLineBox* Line;
  float Opened = 0;      // room for the left sides of inline boxes that have no word yet
  bool HasSpace = true;  // before the next word; true at a line's start
};

namespace {

float LeftSpacing(const CssBoxLayout& layout) {
  return layout.Margin.Left + layout.Border.Left + layout.Padding.Left;
}
float RightSpacing(const CssBoxLayout& layout) {
  return layout.Margin.Right + layout.Border.Right + layout.Padding.Right;
}

constexpr float kRounding = 0.01f;

bool HasOwnSize(const CssBox& box) { return box.Layout->Size.x > 0 || box.Layout->Size.y > 0; }

// An inline block takes up all of its height on the line. The upper and lower borders of other inline boxes
// overlap the neighbouring lines.
bool IsInlineBlock(const CssBox& box) {
  return box.IsInline() && !box.IsImage() && (box.Display == "inline-block" || HasOwnSize(box));
}

void MoveWords(std::span<CssPlacedWord* const> words, float way) {
  for (CssPlacedWord* word : words) word->Left += way;
}

void AlignLine(const CssBox& block, CssLineBox& line) {
  if (line.Words.empty()) return;
  const CssBoxLayout& layout = *block.Layout;
  const CssPlacedWord& last = *line.Words.back();
  const float room = layout.ClientRight() - std::max(last.Right(), line.Right);
  if (block.TextAlign == "right") {
    MoveWords(line.Words, std::max(0.f, room));
  } else if (block.TextAlign == "center") {
    MoveWords(line.Words, std::max(0.f, room / 2));
  } else if (block.TextAlign == "justify" && &line != &layout.LineBoxes.back() && line.Words.size() > 1) {
    const float gap = std::max(0.f, room) / float(line.Words.size() - 1);
    for (size_t i = 1; i < line.Words.size(); ++i) line.Words[i]->Left += gap * float(i);
  }
}

void Mirror(std::span<CssPlacedWord* const> words, bool keepsLatin) {
  if (words.empty()) return;
  const CssPlacedWord &first = *words.front(), &last = *words.back();
  const float sum = std::min(first.Left, last.Left) + std::max(first.Right(), last.Right());
  for (CssPlacedWord* word : words) word->Left = sum - word->Right();
  for (size_t start = 0, end = 0; keepsLatin && start < words.size(); start = ++end) {
    while (end < words.size() && words[end]->Reads == CssPlacedWord::Reading::FromLeft) ++end;
    Mirror(words.subspan(start, end - start), false);
  }
}

// Reverses what reads from right to left: the whole line, or single boxes on it. If `keepsLatin`, Latin words
// on it keep their order.
void ApplyRightToLeft(const CssBox& block, const CssLineBox& line, bool keepsLatin) {
  if (block.Direction == "rtl") return Mirror(line.Words, keepsLatin);
  const auto& words = line.Words;
  for (size_t first = 0; first < words.size();) {
    size_t end = first + 1;
    while (end < words.size() && words[end]->OwnerBox == words[first]->OwnerBox) ++end;
    if (words[first]->OwnerBox->Direction == "rtl")
      Mirror(std::span(words).subspan(first, end - first), keepsLatin);
    first = end;
  }
}

void ShiftLetters(const CssLineBox& line) {
  for (CssPlacedWord* word : line.Words) {
    if (word->OwnerBox->VerticalAlign == "sub") word->Top += word->Height * 0.5f;
    if (word->OwnerBox->VerticalAlign == "super") word->Top -= word->Height * 0.2f;
  }
}

void Enclose(CssLineBox& line, CssBox& box, const core::Rect& rect) {
  const auto found = std::ranges::find(line.Rectangles, &box, &std::pair<CssBox*, core::Rect>::first);
  if (found == line.Rectangles.end()) {
    line.Rectangles.emplace_back(&box, rect);
    return;
  }
  found->second = Around(found->second, rect);
}

// Updates the room that a word's box, and the inline boxes around it, take up on the line.
void UpdateRectangles(CssLineBox& line, const CssPlacedWord& word) {
  core::Rect rect{word.Left, word.Top, word.Width, word.Height};
  for (CssBox* box = word.OwnerBox; box && box->IsInline(); box = box->ParentBox()) {
    const CssBoxLayout& layout = *box->Layout;
    const bool isImage = word.IsImage() && box == word.OwnerBox;  // its height includes border and padding
    if (isImage || &line == layout.FirstHostingLineBox) {
      rect.x -= layout.Border.Left + layout.Padding.Left;
      rect.width += layout.Border.Left + layout.Padding.Left;
    }
    if (isImage || &line == layout.LastHostingLineBox)
      rect.width += layout.Border.Right + layout.Padding.Right;
    if (!isImage) {
      rect.y -= layout.Border.Top + layout.Padding.Top;
      rect.height += layout.Border.Top + layout.Padding.Top + layout.Padding.Bottom + layout.Border.Bottom;
    }
    if (&line == layout.FirstHostingLineBox) rect.height = std::max(rect.height, layout.Size.y);
    Enclose(line, *box, rect);
  }
}

}  // namespace

void CssLayoutEngine::CreateLineBoxes(CssBox& block) {
  CssBoxLayout& layout = *block.Layout;
  CssLineBox& first = layout.LineBoxes.emplace_back();
  const float left = layout.ClientLeft(), top = layout.ClientTop();
  Flow flow{.Block = block,
            .StartX = left,
            .LimitRight = layout.ClientRight(),
            .X = left + Length(block.TextIndent, layout.Size.x, block),
            .Y = top,
            .MaxBottom = top,
            .Line = &first};
  FlowBox(flow, block);
  for (CssLineBox& line : layout.LineBoxes) {
    AlignLine(block, line);
    ApplyRightToLeft(block, line, _hasWordsFromRight);  // without Arabic words, rtl lines are mirrored whole
    ShiftLetters(line);
    for (const CssPlacedWord* word : line.Words) UpdateRectangles(line, *word);
    for (const auto& [box, rect] : line.Rectangles) {
      box->Layout->Rectangles.push_back(rect);
      _pageSize.x = std::max(_pageSize.x, rect.XMax());  // long words stick out
    }
  }
  layout.SetBottom(flow.MaxBottom + layout.Padding.Bottom + layout.Border.Bottom);
}

void CssLayoutEngine::FlowBox(Flow& flow, CssBox& box) const {
  for (const auto& child : box.Boxes()) {
    if (!child->IsLaidOutInParent()) continue;
    CssBoxLayout& layout = *child->Layout;
    const bool isAbsolute = child->Position == "absolute";
    const Flow before = flow;
    if (child->Text().empty() && !child->IsImage())
      layout.Size = {Length(child->Width, flow.LimitRight - flow.StartX, *child), HeightOf(*child)};
    if (IsInlineBlock(*child) && !isAbsolute && !flow.Line->Words.empty()) {
      const float width = std::max(layout.Size.x, GetMinMaxWidth(*child).Most);
      if (flow.X + layout.Margin.Left + width + layout.Margin.Right > flow.LimitRight + kRounding)
        BreakLine(flow);
    }
    const float top = flow.Y;
    if (!isAbsolute) {
      flow.X += LeftSpacing(layout);
      flow.Opened += LeftSpacing(layout);
    }
    const float left = flow.X;
    const CssLineBox* const line = flow.Line;
    const size_t firstWord = line->Words.size();

    if (!layout.Words.empty()) {
      const bool startsWithSpace = layout.Words.front().Word && layout.Words.front().Word->HasSpaceBefore;
      if (startsWithSpace && !std::exchange(flow.HasSpace, true)) flow.X += layout.WordSpacing;
      // Words that stay together move to the next line together.
      if (child->WhiteSpace == "nowrap" && flow.X > flow.StartX) {
        float end = flow.X;
        for (const CssPlacedWord& word : layout.Words) end += word.Width + word.SpaceAfter;
        if (end - layout.Words.back().SpaceAfter > flow.LimitRight) BreakLine(flow);
      }
      for (CssPlacedWord& word : layout.Words) FlowWord(flow, *child, word);
    } else if (!child->Text().empty()) {  // nothing but white space
      if (!std::exchange(flow.HasSpace, true)) flow.X += layout.WordSpacing;
    } else {
      FlowBox(flow, *child);
      if (!layout.FirstHostingLineBox && HasOwnSize(*child)) {
        static const CssRect nothing;
        FlowWord(flow, *child,
                 layout.Filler.emplace(CssPlacedWord{.OwnerBox = child.get(), .Word = &nothing}));
      }
      if (flow.Line == line) Widen(flow, *child, left, firstWord);
      flow.MaxBottom = std::max(flow.MaxBottom, top + layout.Size.y);
    }

    if (isAbsolute) {  // what follows ignores the box
      MoveBox(*child, {layout.Margin.Left, layout.Margin.Top});
      flow.X = before.X;
      flow.Y = before.Y;
      flow.Line = before.Line;
      flow.Opened = before.Opened;
      flow.HasSpace = before.HasSpace;
      flow.MaxBottom = before.MaxBottom;
    } else {
      flow.X += RightSpacing(layout);
      if (RightSpacing(layout) > 0) flow.Line->Right = std::max(flow.Line->Right, flow.X);
    }
  }
}

// If a box is wider than its words, its padding grows on the sides that its text alignment leaves free.
void CssLayoutEngine::Widen(Flow& flow, CssBox& box, float left, size_t firstWord) const {
  CssBoxLayout& layout = *box.Layout;
  CssSides& padding = layout.Padding;
  const float sides = layout.Border.Left + padding.Left + padding.Right + layout.Border.Right,
              free = layout.Size.x - sides - (flow.X - left);
  if (free <= 0) return;
  const float before = box.TextAlign == "center" ? free / 2 : box.TextAlign == "right" ? free : 0;
  padding.Left += before;
  padding.Right += free - before;
  MoveWords(std::span(flow.Line->Words).subspan(firstWord), before);
  flow.X += before;
}

void CssLayoutEngine::BreakLine(Flow& flow) {
  flow.X = flow.StartX + flow.Opened;
  flow.Y = flow.MaxBottom;
  flow.HasSpace = true;
  flow.Line = &flow.Block.Layout->LineBoxes.emplace_back();
}

void CssLayoutEngine::FlowWord(Flow& flow, CssBox& box, CssPlacedWord& word) const {
  if (word.IsImage()) MeasurePicture(word, ContainingBlock(box).Layout->ClientWidth());
  if (box.LineHeight != "normal") {
    // The share of `line-height` that a line of words takes up.
    constexpr float kShare = 0.9f;
    flow.MaxBottom = std::max(flow.MaxBottom, flow.Y + Length(box.LineHeight, 0, box) * kShare);
  }
  const bool isSpace = word.Word && core::IsBlank(word.Word->Text);
  const bool mayBreak =
      box.WhiteSpace != "nowrap" && box.WhiteSpace != "pre" && !(box.WhiteSpace == "pre-wrap" && isSpace);
  const float end = flow.X + word.Width + RightSpacing(*box.Layout);
  if (word.IsLineBreak()) {
    flow.MaxBottom = std::max(flow.MaxBottom, flow.Y + word.Height);
    return BreakLine(flow);
  }
  if (mayBreak && end > flow.LimitRight + kRounding && !flow.Line->Words.empty()) BreakLine(flow);

  if (_breaksPages) flow.Y += DistanceToNextPage(flow.Y, flow.Y + word.Height);
  word.Left = flow.X;
  word.Top = flow.Y;
  flow.Line->Words.push_back(&word);
  float below = 0;
  for (CssBox* around = &box; around != &flow.Block; around = around->ParentBox()) {
    CssBoxLayout& layout = *around->Layout;
    if (!layout.FirstHostingLineBox) layout.FirstHostingLineBox = flow.Line;
    layout.LastHostingLineBox = flow.Line;
    if (!IsInlineBlock(*around)) continue;
    word.Top += layout.Border.Top + layout.Padding.Top;
    below += layout.Padding.Bottom + layout.Border.Bottom;
  }
  flow.X = word.Right() + word.SpaceAfter;
  flow.MaxBottom = std::max(flow.MaxBottom, word.Bottom() + below);
  flow.Opened = 0;
  flow.HasSpace = word.SpaceAfter > 0;
}

// Sizes a picture by its style. If that leaves the width or height open, the picture keeps its proportions.
void CssLayoutEngine::MeasurePicture(CssPlacedWord& word, std::optional<float> room) const {
  const CssBox& box = *word.OwnerBox;
  const CssBoxLayout& layout = *box.Layout;
  const HtmlImage* const image = layout.Image && layout.Image->Picture ? layout.Image : nullptr;
  const Vector2 own = image ? image->Size() : Vector2{1, 1.14f};  // the empty frame's proportions
  const float sides = layout.Border.Left + layout.Padding.Left + layout.Padding.Right + layout.Border.Right;
  const auto given = [&](const std::string& text) -> std::optional<float> {
    const CssLength length(text);
    if (length.Number <= 0) return {};
    if (length.IsPercentage && room) return std::max(0.f, float(length.Number) * *room - sides);
    return length.Unit == CssUnit::Pixels ? std::optional(float(length.Number)) : std::nullopt;
  };
  const auto width = given(box.Width), most = given(box.MaxWidth),
             height = CssLength(box.Height).IsPercentage ? std::nullopt : given(box.Height);
  word.Width = width ? *width : height ? *height * own.x / own.y : image ? own.x : 20;
  word.Height = height ? *height : word.Width * own.y / own.x;
  if (most && word.Width > *most) {
    if (!height) word.Height *= *most / word.Width;
    word.Width = *most;
  }
  word.Height += layout.Border.Top + layout.Padding.Top + layout.Padding.Bottom + layout.Border.Bottom;
}

}  // namespace platform
