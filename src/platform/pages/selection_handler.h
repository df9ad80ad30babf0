#pragma once

#include "platform/pages/css_layout.h"
#include "platform/pages/page_control.h"

namespace platform {

class HtmlDocument;

// Lets people with a mouse select texts, copy them and drag them out. The words themselves store whether they
// are selected.
class SelectionHandler final : public core::Object {
 public:
  SelectionHandler(HtmlDocument& page, CssBox& root) : _page(page), _root(root) {}

  void HandleMouseDown(PageControl& parent, core::Vector2 location, bool isMouseInContainer);
  bool HandleMouseUp(bool isLeftButton);  // true: this was no click
  void HandleMouseMove(PageControl& parent, core::Vector2 location);
  void HandleMouseLeave(PageControl& parent);

  void SelectWord(core::Vector2 location);
  void SelectAll();
  void ClearSelection();
  void CopySelectedHtml(PageControl& parent) const;
  std::string GetSelectedText() const;
  std::string GetSelectedHtml() const;

 private:
  // One end of the selection: a word, and a place between two of its characters. -1: the whole word is
  // selected.
  struct End {
    CssPlacedWord* Word = nullptr;
    int Index = -1;
    float Offset = -1;
    bool operator==(const End& other) const { return Word == other.Word && Index == other.Index; }
  };
  CssPlacedWord* WordAt(core::Vector2 location) const;
  CssPlacedWord* NearestWord(core::Vector2& location) const;
  void SetCursor(PageControl& parent, PageControl::Cursor cursor);
  void ExtendTo(PageControl& parent, core::Vector2 location);
  void Mark(End first, End last);
  void Unmark();

  HtmlDocument& _page;
  CssBox& _root;
  End _start;
  core::Vector2 _startPoint;
  double _lastMouseDown = -1;
  bool _isMouseDown = false, _isOnSelectedWord = false, _selectsWords = false;  // about the current press
  bool _inSelection = false;  // the current press has selected text
  bool _isCursorChanged = false;
};

}  // namespace platform
