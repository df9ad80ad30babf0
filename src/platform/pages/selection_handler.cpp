#include "platform/pages/selection_handler.h"

#include "engine/core/time.h"
#include "engine/core/utf8.h"
#include "platform/pages/context_menu.h"
#include "platform/pages/dom_utils.h"
#include "platform/pages/html_document.h"
#include "platform/pages/html_writer.h"

namespace platform {

using core::Vector2;
using MouseButton = PageControl::MouseButton;

namespace {

constexpr double kDoubleClick = 0.4, kBeforeDrag = 0.2, kLongestClick = 1;  // seconds

// Returns how many of a word's characters lie to the left of `x`, and how wide these are.
std::pair<int, float> CharactersLeftOf(float x, const CssPlacedWord& word, const PageGraphics& graphics) {
  if (word.IsImage()) return {-1, -1};
  const int length = int(core::utf8::Length(word.Word->Text));
  if (x >= word.Right()) return {length, word.Width};
  int count = 0;
  float width = 0;
  while (count < length) {
    const std::string part(core::utf8::Prefix(word.Word->Text, size_t(count) + 1));
    const float next = graphics.Measure(part, word.OwnerBox->ActualFont())->Width;
    if (word.Left + next > x) break;
    ++count;
    width = next;
  }
  return {count, width};
}

bool IsInSelectedPart(const CssPlacedWord& word, float x) {
  if (!word.Selected) return false;
  const float start = word.Selected->StartOffset, end = word.Selected->EndOffset;
  return (start < 0 || x >= word.Left + start) && (end < 0 || x <= word.Left + end);
}

}  // namespace

CssPlacedWord* SelectionHandler::WordAt(Vector2 location) const {
  const CssLineBox* const line = DomUtils::GetCssLineBox(_root, location);
  return line ? DomUtils::GetCssBoxWord(*line, location) : nullptr;
}

// Returns the word at this place. Beside a line, that is its first or last word. Below all lines it is the
// last one, and `location` moves behind it. Null in a gap between words.
CssPlacedWord* SelectionHandler::NearestWord(Vector2& location) const {
  const CssLineBox* const line = DomUtils::GetCssLineBox(_root, location);
  if (!line || line->Words.empty()) return nullptr;
  if (CssPlacedWord* const word = DomUtils::GetCssBoxWord(*line, location)) return word;
  float bottom = 0;
  for (const CssPlacedWord* word : line->Words) bottom = std::max(bottom, word->Bottom());
  CssPlacedWord *const first = line->Words.front(), *const last = line->Words.back();
  if (location.y >= bottom) location.x = last->Right();
  if (location.x >= last->Right()) return last;
  return location.x < first->Left ? first : nullptr;
}

void SelectionHandler::HandleMouseDown(PageControl& parent, Vector2 location, bool isMouseInContainer) {
  bool clears = !isMouseInContainer;
  if (isMouseInContainer) {
    const double now = core::Time::Real();
    _isMouseDown = true;
    _selectsWords = _lastMouseDown >= 0 && now - _lastMouseDown < kDoubleClick;
    _lastMouseDown = now;
    _isOnSelectedWord = false;
    CssPlacedWord* const word = WordAt(location);
    const bool isSelected = word && word->Selected;
    if (_page.IsSelectionEnabled && parent.IsDown(MouseButton::Left)) {
      _isOnSelectedWord = isSelected;
      clears = !isSelected;
    } else if (parent.IsDown(MouseButton::Right)) {
      if (_page.IsContextMenuEnabled)
        _page.Attempt(HtmlErrorType::ContextMenu, "Failed to show context menu",
                      [&] { ShowContextMenu(_page, *this, parent, word, _page.LinkBoxAt(location)); });
      clears = !isSelected;
    }
  }
  if (clears) ClearSelection();
}

bool SelectionHandler::HandleMouseUp(bool isLeftButton) {
  _isMouseDown = false;
  const bool hasSelected = std::exchange(_inSelection, false);
  if (std::exchange(_isOnSelectedWord, false) && !hasSelected && isLeftButton) ClearSelection();
  return hasSelected || core::Time::Real() - _lastMouseDown > kLongestClick;
}

void SelectionHandler::HandleMouseMove(PageControl& parent, Vector2 location) {
  if (_page.IsSelectionEnabled && _isMouseDown && parent.IsDown(MouseButton::Left)) {
    if (!_isOnSelectedWord)
      ExtendTo(parent, location);
    else if (core::Time::Real() - _lastMouseDown > kBeforeDrag)
      parent.DragOut(GetSelectedHtml(), GetSelectedText());
    return;
  }
  using Cursor = PageControl::Cursor;
  if (_page.LinkBoxAt(location)) return SetCursor(parent, Cursor::Hand);
  const CssPlacedWord* const word = _page.IsSelectionEnabled ? WordAt(location) : nullptr;
  const bool isText = word && !word->IsImage() && !IsInSelectedPart(*word, location.x);
  SetCursor(parent, isText ? Cursor::Text : Cursor::Default);
}

void SelectionHandler::HandleMouseLeave(PageControl& parent) {
  if (_isCursorChanged) SetCursor(parent, PageControl::Cursor::Default);
}

void SelectionHandler::SetCursor(PageControl& parent, PageControl::Cursor cursor) {
  _isCursorChanged = cursor != PageControl::Cursor::Default;
  parent.SetCursor(cursor);
}

void SelectionHandler::ExtendTo(PageControl& parent, Vector2 location) {
  Vector2 place = location;
  End end{.Word = NearestWord(place)};
  if (!end.Word) return;
  if (!_selectsWords)
    std::tie(end.Index, end.Offset) = CharactersLeftOf(place.x, *end.Word, parent.Graphics());
  if (!_start.Word) {
    _start = end;
    _startPoint = location;
  }
  Unmark();
  const Vector2 way = location - _startPoint;
  const bool hasMoved = std::abs(way.x) > 1 || std::abs(way.y) >= 5;
  _inSelection = _selectsWords || (hasMoved && end != _start);
  if (_inSelection) Mark(_start, end);
  SetCursor(parent, PageControl::Cursor::Text);
  _page.RequestRefresh(false);
}

// Selects everything between the two ends, whichever comes first on the page.
void SelectionHandler::Mark(End first, End last) {
  const auto words = DomUtils::GetWords(_root);
  auto from = std::ranges::find(words, first.Word), to = std::ranges::find(words, last.Word);
  if (from > to || (from == to && first.Index > last.Index)) {
    std::swap(from, to);
    std::swap(first, last);
  }
  if (to == words.end()) return;
  for (auto word = from; word <= to; ++word) (*word)->Selected.emplace();
  first.Word->Selected->StartIndex = first.Index;
  first.Word->Selected->StartOffset = first.Offset;
  last.Word->Selected->EndIndex = last.Index;
  last.Word->Selected->EndOffset = last.Offset;
}

void SelectionHandler::Unmark() {
  for (CssPlacedWord* word : DomUtils::GetWords(_root)) word->Selected.reset();
}

void SelectionHandler::SelectWord(Vector2 location) {
  CssPlacedWord* const word = _page.IsSelectionEnabled ? WordAt(location) : nullptr;
  if (!word) return;
  _start = {.Word = word};
  _startPoint = location;
  word->Selected.emplace();
  _page.RequestRefresh(false);
}

void SelectionHandler::SelectAll() {
  if (!_page.IsSelectionEnabled) return;
  _start = {};
  for (CssPlacedWord* word : DomUtils::GetWords(_root)) word->Selected.emplace();
  _page.RequestRefresh(false);
}

void SelectionHandler::ClearSelection() {
  Unmark();
  _start = {};
  _page.RequestRefresh(false);
}

void SelectionHandler::CopySelectedHtml(PageControl& parent) const {
  if (const std::string text = GetSelectedText(); !text.empty()) parent.Copy(GetSelectedHtml(), text);
}
std::string SelectionHandler::GetSelectedText() const {
  return _page.IsSelectionEnabled ? GetSelectedPlainText(_root) : "";
}
std::string SelectionHandler::GetSelectedHtml() const {
  if (!_page.IsSelectionEnabled) return {};
  return GenerateHtml(_root, HtmlGenerationStyle::Inline, _page.Styles(), true);
}

}  // namespace platform
