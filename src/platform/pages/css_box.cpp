#include "platform/pages/css_box.h"

#include "engine/core/text.h"
#include "engine/core/utf8.h"
#include "platform/pages/html_utils.h"

namespace platform {

namespace {

bool IsHtmlSpace(char32_t c) {
  return c == ' ' || (c >= '\t' && c <= '\r') || c == 0x85 || c == 0xA0 || c == 0x1680 ||
         (c >= 0x2000 && c <= 0x200A) || c == 0x2028 || c == 0x2029 || c == 0x202F || c == 0x205F ||
         c == 0x3000;
}

// Lines may break after each of these characters.
bool IsAsianCharacter(char32_t c) { return c >= 0x4E00 && c <= 0xFA2D; }

}  // namespace

bool HtmlTag::HasAttribute(std::string_view name) const {
  return Attributes.contains(core::utf8::ToLower(name));
}

std::string HtmlTag::TryGetAttribute(std::string_view name, std::string_view defaultValue) const {
  const auto found = Attributes.find(core::utf8::ToLower(name));
  return found == Attributes.end() ? std::string(defaultValue) : found->second;
}

CssBox& CssBox::Append(std::unique_ptr<CssBox> box, CssBox& parent) {
  box->_parentBox = &parent;
  return *parent._boxes.emplace_back(std::move(box));
}

CssBox& CssBox::CreateBox(HtmlTag tag, CssBox& parent) {
  std::unique_ptr<CssBox> box(new CssBox);
  if (tag.Name == "hr") box->Display = "block";
  box->_tag = std::move(tag);
  return Append(std::move(box), parent);
}

CssBox& CssBox::CreateTextBox(std::string text, CssBox& parent) {
  std::unique_ptr<CssBox> box(new CssBox);
  box->_text = std::move(text);
  return Append(std::move(box), parent);
}

std::unique_ptr<CssBox> CssBox::CreateBlock() {
  std::unique_ptr<CssBox> box(new CssBox);
  box->Display = "block";
  return box;
}

std::unique_ptr<CssBox> CssBox::CreateTwin() const {
  std::unique_ptr<CssBox> twin(new CssBox);
  static_cast<CssBoxProperties&>(*twin) = *this;
  twin->_tag = _tag;
  return twin;
}

std::string CssBox::GetAttribute(std::string_view name) const {
  return _tag ? _tag->TryGetAttribute(name) : "";
}

std::string CssBox::WordsText() const {
  std::string text;
  for (const CssRect& word : _boxWords) {
    text += word.Text;
    if (word.HasSpaceAfter && &word != &_boxWords.back()) text += ' ';
  }
  return text;
}

void CssBox::SetErrorBorder() {
  BorderTopStyle = BorderRightStyle = BorderBottomStyle = BorderLeftStyle = "solid";
  BorderTopWidth = BorderRightWidth = BorderBottomWidth = BorderLeftWidth = "2px";
  BorderTopColor = BorderLeftColor = "#a0a0a0";
  BorderBottomColor = BorderRightColor = "#e3e3e3";
}

std::optional<RTextShadow> CssBox::TextShadows() const {
  constexpr auto number = CssValueParser::ParsePlainNumber;
  const CssBox* box = this;
  while (box && core::IsBlank(box->TextShadowTopColor)) box = box->_parentBox;
  if (!box) return std::nullopt;
  const bool isOutline = !core::IsBlank(box->TextShadowRightColor) &&
                         !core::IsBlank(box->TextShadowBottomColor) &&
                         !core::IsBlank(box->TextShadowLeftColor);
  if (!isOutline)
    return RTextShadow{false,
                       box->TextShadowTopColor,
                       {float(number(box->TextShadowTopX)), float(number(box->TextShadowTopY))}};
  const double thickness = std::max({0., number(box->TextShadowTopX), number(box->TextShadowTopY),
                                     number(box->TextShadowRightX), number(box->TextShadowRightY),
                                     number(box->TextShadowBottomX), number(box->TextShadowBottomY)});
  return RTextShadow{true, box->TextShadowTopColor, {float(thickness), float(thickness)}};
}

void CssBox::ParseToWords() {
  const bool keepsSpaces = WhiteSpace == "pre" || WhiteSpace == "pre-wrap";
  const bool keepsLines = keepsSpaces || WhiteSpace == "pre-line";
  const bool breaksAll = WordBreak == "break-all";
  const std::u32string text = core::utf8::Characters(_text);
  const auto add = [&](size_t start, size_t end, bool isWord) {
    CssRect word{DecodeHtml(core::utf8::Text(std::u32string_view(text).substr(start, end - start)))};
    if (isWord && !keepsSpaces) {
      word.HasSpaceBefore = _boxWords.empty() && start > 0 && IsHtmlSpace(text[start - 1]);
      word.HasSpaceAfter = end < text.size() && IsHtmlSpace(text[end]);
    }
    _boxWords.push_back(std::move(word));
  };

  _boxWords.clear();
  for (size_t at = 0; at < text.size();) {
    size_t end = at;
    if (text[at] == '\r') {
      ++at;
      continue;
    }
    while (end < text.size() && IsHtmlSpace(text[end]) && text[end] != '\n') ++end;
    if (end > at) {
      if (keepsSpaces) add(at, end, false);
    } else if (text[at] == '\n') {
      ++end;
      if (keepsLines) add(at, end, false);
    } else {
      const auto endsWord = [&](char32_t c) { return c == '-' || breaksAll || IsAsianCharacter(c); };
      while (end < text.size() && !IsHtmlSpace(text[end]) && !endsWord(text[end])) ++end;
      if (end < text.size() && endsWord(text[end]) && !IsHtmlSpace(text[end])) ++end;
      add(at, end, true);
    }
    at = end;
  }
}

}  // namespace platform
