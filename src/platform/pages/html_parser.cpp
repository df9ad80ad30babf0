/*
 * Reads mark-up in one pass and builds the tree of boxes. HtmlReader takes _text from the front:
 * text before a '<' becomes a text box in _current, and ReadTag opens or closes an element there.
 * _current is the innermost open element and _depth its level below _root, so Open and Close
 * change both together. The source must outlive the reading, as _text is only a view of it.
 */
#include "platform/pages/html_parser.h"

#include "engine/core/text.h"
#include "engine/core/utf8.h"
#include "platform/pages/html_utils.h"

namespace platform {

namespace {

// This also bounds the recursion of functions that walk the tree, such as DomUtils::ForEachBox.
constexpr int kDeepestElement = 256;  // levels of nested elements; deeper ones become siblings

// Elements without content.
bool IsSingleTag(std::string_view name) {
  constexpr std::string_view kSingleTags[] = {"area", "base",  "basefont", "br",   "col",  "frame", "hr",
                                              "img",  "input", "isindex",  "link", "meta", "param"};
  return std::ranges::find(kSingleTags, name) != std::end(kSingleTags);
}

std::string_view TakeHtmlSpaces(std::string_view& text, std::string_view blanks = kHtmlSpaces) {
  // A failed search gives npos, the largest size_t, so the minimum then takes the whole text.
  const size_t end = std::min(text.find_first_not_of(blanks), text.size());
  const std::string_view taken = text.substr(0, end);
  text.remove_prefix(end);
  return taken;
}

std::string_view TakeHtmlUntil(std::string_view& text, std::string_view ends) {
  const size_t end = std::min(text.find_first_of(ends), text.size());
  const std::string_view taken = text.substr(0, end);
  text.remove_prefix(end);
  return taken;
}

void ExtractAttributes(std::string_view text, HtmlTag& tag) {
  while (TakeHtmlSpaces(text), !text.empty()) {
    // A name has at least one character. Otherwise a stray '=' would give an empty name, and the
    // loop would never advance.
    const std::string_view name = text.substr(0, std::max<size_t>(1, text.find_first_of(" \t\r\n\f\v=")));
    text.remove_prefix(name.size());
    std::string_view value;
    // Blanks and '=' are taken together, so spaces around the sign don't matter. In "checked
    // class=b" only a blank follows the first name, so its value stays empty.
    if (TakeHtmlSpaces(text, " \t\r\n\f\v=").find('=') != std::string_view::npos && !text.empty()) {
      const char quote = text.front();
      if (quote == '"' || quote == '\'') {
        text.remove_prefix(1);
        value = TakeHtmlUntil(text, {&quote, 1});
        // If the closing quote is missing, the value has used up the text and nothing is left to
        // remove.
        text.remove_prefix(std::min<size_t>(1, text.size()));
      } else {
        value = TakeHtmlUntil(text, kHtmlSpaces);
      }
    }
    tag.Attributes.insert_or_assign(core::utf8::ToLower(name), DecodeHtml(value));
  }
}

class HtmlReader {
 public:
  explicit HtmlReader(std::string_view source) : _text(source) {}

  std::unique_ptr<CssBox> Read() {
    while (!_text.empty()) {
      const size_t start = _text.find('<');
      if (start == _text.npos) {  // the rest belongs to no element
        if (!core::IsBlank(_text)) CssBox::CreateTextBox(std::string(_text), *_root);
        break;
      }
      if (start > 0) CssBox::CreateTextBox(std::string(_text.substr(0, start)), *_current);
      _text.remove_prefix(start + 1);
      if (_text.starts_with('!'))
        SkipPast(_text.starts_with("!-") ? "-->" : ">");
      else if (!ReadTag())
        break;
    }
    return std::move(_root);
  }

 private:
  void SkipPast(std::string_view end) {
    const size_t found = _text.find(end);
    // Without an end, only the '!' is dropped, and what follows is read as usual.
    _text.remove_prefix(found == _text.npos ? 1 : found + end.size());
  }

  bool ReadTag() {
    if (kHtmlSpaces.find(_text.empty() ? '<' : _text.front()) != kHtmlSpaces.npos) return true;  // "a < b"
    const size_t end = _text.find('>');
    // An unfinished tag ends the reading, and the rest is dropped.
    if (end == _text.npos) return false;
    std::string_view inside = _text.substr(0, end);
    _text.remove_prefix(end + 1);
    const bool isClosing = inside.starts_with('/');
    const bool isSingle = !isClosing && inside.ends_with('/');
    inside.remove_prefix(isClosing);
    while (inside.ends_with('/')) inside.remove_suffix(1);

    HtmlTag tag{.Name = core::utf8::ToLower(TakeHtmlUntil(inside, kHtmlSpaces))};
    const bool hasNoContent = IsSingleTag(tag.Name);
    if (isClosing) {
      // Elements without content never become _current, so closing one here would close the
      // element around it.
      if (!hasNoContent) Close(tag.Name);
    } else if (!tag.Name.empty()) {
      tag.IsSingle = isSingle || hasNoContent;
      ExtractAttributes(inside, tag);
      Open(std::move(tag));
    }
    return true;
  }

  void Open(HtmlTag tag) {
    // Both are read before the tag is moved away.
    const bool isSingle = tag.IsSingle, isStyle = tag.Name == "style";
    CssBox& box = CssBox::CreateBox(std::move(tag), *_current);
    if (isSingle) return;
    if (isStyle) return ReadStyle(box);
    if (_depth == kDeepestElement) return;
    _current = &box;
    ++_depth;
  }

  // The text in a <style> isn't mark-up.
  void ReadStyle(CssBox& box) {
    const size_t end = std::min(core::FindIgnoringCase(_text, "</style>"), _text.size());
    // Without an end tag, `end` equals the size: the box stays empty, and the rest of the text is
    // dropped.
    if (end > 0 && end < _text.size()) CssBox::CreateTextBox(std::string(_text.substr(0, end)), box);
    _text.remove_prefix(std::min(end + std::strlen("</style>"), _text.size()));
  }

  // Closes the innermost element with this name, or the current one if there is none.
  void Close(std::string_view name) {
    const CssBox* opened = _current;
    // Starts at 1 to count the matching element too. With div, p and b open, closing p counts 2
    // and leaves div current. The root has no parent, so the loop below can't leave it.
    int levels = 1;
    while (opened && !opened->IsTag(name)) {
      opened = opened->ParentBox();
      ++levels;
    }
    for (int i = opened ? levels : 1; i > 0 && _current->ParentBox(); --i) {
      _current = _current->ParentBox();
      --_depth;
    }
  }

  std::string_view _text;
  // Must be declared before _current, which is initialised from it.
  std::unique_ptr<CssBox> _root = CssBox::CreateBlock();
  CssBox* _current = _root.get();
  int _depth = 0;
};

}  // namespace

std::unique_ptr<CssBox> HtmlParser::ParseDocument(std::string_view source) {
  return HtmlReader(source).Read();
}

}  // namespace platform
