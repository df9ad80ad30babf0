/*
 * Turns a text with tags into plain characters and a style number for each of them. The
 * constructor of MarkedText walks through the text and offers whatever looks like a tag to
 * Parser::Tag, which changes the current style; everything else goes to Parser::Write. A changed
 * style is stored only when the next character is written, so several tags in a row add one style.
 * A rejected tag is written out character by character.
 */
#include "engine/ui/markup.h"

#include "engine/core/utf8.h"

namespace ui {
namespace {

// Holds a sprite's place among the characters; the style of this character carries the sprite.
constexpr char32_t SpritePlace = 0xFFFC;

// The whole text has to be a finite number: "12px" fails because the end isn't reached, and "inf"
// is refused although from_chars reads it.
std::optional<float> Number(std::string_view text) {
  float value = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  return error == std::errc() && end == text.data() + text.size() && std::isfinite(value)
             ? std::optional(value)
             : std::nullopt;
}

std::string_view Unquoted(std::string_view text) {
  return text.size() >= 2 && text.front() == '"' && text.back() == '"' ? text.substr(1, text.size() - 2)
                                                                       : text;
}

// Texts for right-to-left languages may carry their sprites' tags back to front.
std::optional<std::string> Reversed(std::string_view text) {
  // The text starts after a '>'. So ">51=etirps<" gives "sprite=15", while an ordinary '>' finds
  // no such word before the next '<' and stays in the text.
  const size_t end = text.find('<');
  if (end == text.npos || end > 60) return {};
  std::string tag(text.substr(0, end));
  std::ranges::reverse(tag);
  return tag.starts_with("sprite") ? std::optional(tag) : std::nullopt;
}

class Parser {
 public:
  explicit Parser(MarkedText& into) : _into(into) {}

  void Write(char32_t character) {
    if (_changed) {
      _into.styles.push_back(_style);
      _changed = false;
    }
    _into.characters += character;
    _into.styleOf.push_back(uint16_t(_into.styles.size() - 1));
  }

  // Returns false, with the style unchanged, for anything it doesn't know or can't read.
  bool Tag(std::string_view tag) {
    const size_t equals = tag.find('=');
    const std::string_view name = tag.substr(0, equals);
    const std::string_view value = equals == tag.npos ? "" : Unquoted(tag.substr(equals + 1));
    if (tag == "b" || tag == "/b") {
      // Bold is counted, so that nested tags need as many ends. A surplus end doesn't go below 0,
      // or it would cancel the next start.
      _bold = std::max(0, _bold + (tag == "b" ? 1 : -1));
      _style.bold = _bold > 0;
    } else if (name == "size" && !value.empty()) {
      const bool share = value.ends_with('%');
      const auto number = Number(share ? value.substr(0, value.size() - 1) : value);
      if (!number || *number <= 0) return false;
      // Both values are saved together, as each size tag sets both: 60% gives size 0 and share
      // 0.6, and 28 gives size 28 and share 1.
      _sizes.emplace_back(_style.size, _style.sizeShare);
      _style.size = share ? 0 : *number;
      _style.sizeShare = share ? *number / 100 : 1;
    } else if (name == "color" && !value.empty()) {
      const auto color = core::Color::ParseHex(value);
      if (!color) return false;
      _colors.push_back(_style.color);
      _style.color = color;
    } else if (name == "cspace" && !value.empty()) {
      const auto number = Number(value);
      if (!number) return false;
      _style.spacing = *number;
    } else if (tag == "/size") {
      if (!_sizes.empty()) std::tie(_style.size, _style.sizeShare) = Take(_sizes);
    } else if (tag == "/color") {
      if (!_colors.empty()) _style.color = Take(_colors);
    } else if (tag == "/cspace") {
      _style.spacing = 0;
    } else if (name == "sprite" || name == "sprite name") {
      const auto number = name == "sprite" ? Number(value) : std::nullopt;
      _style.sprite = number ? Sprites::Find(int(*number)) : Sprites::Find(value);
      // Forces a style of its own for the sprite's character. The sprite is then removed again,
      // and the change noted at the end gives the following text a style without it.
      _changed = true;
      if (_style.sprite) Write(SpritePlace);
      _style.sprite = nullptr;
    } else {
      return false;
    }
    return _changed = true;
  }

 private:
  template <class T>
  static T Take(std::vector<T>& from) {
    const T last = from.back();
    from.pop_back();
    return last;
  }
  MarkedText& _into;
  MarkedText::Style _style;
  bool _changed = false;
  int _bold = 0;
  std::vector<std::pair<float, float>> _sizes;
  std::vector<std::optional<core::Color>> _colors;
};

}  // namespace

MarkedText::MarkedText(std::string_view text, bool tags) {
  Parser parser(*this);
  while (!text.empty()) {
    if (tags && text[0] == '<') {
      const size_t end = text.find('>');
      if (end != text.npos && parser.Tag(text.substr(1, end - 1))) {
        text.remove_prefix(end + 1);
        continue;
      }
    }
    if (tags && text[0] == '>') {
      const auto tag = Reversed(text.substr(1));
      if (tag && parser.Tag(*tag)) {
        text.remove_prefix(tag->size() + 2);
        continue;
      }
    }
    const char32_t character = core::utf8::Take(text);
    // Leaves one line break of "\r\n".
    if (character != '\r') parser.Write(character);
  }
}

}  // namespace ui
