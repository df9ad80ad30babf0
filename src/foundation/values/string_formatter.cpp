/*
 * Cleans up names and texts for display. The device name scanner walks through the input byte by
 * byte, cuts out each model name with the possessive before it and the preposition after it, and
 * keeps the rest. Its helpers take a view by reference and shorten it only when they find their
 * word, so a failed attempt leaves the text as it was. The other methods each filter in one pass.
 */
#include "foundation/values/string_formatter.h"

#include <unicode/uchar.h>

#include "engine/core/text.h"
#include "engine/core/utf8.h"

namespace foundation {

namespace {

// Scans by hand, because regular expressions recurse for every character of a long text.

bool StartsWith(std::string_view text, std::string_view word) {
  // For a text shorter than the word, substr gives the whole text, which then differs in length.
  return core::EqualsIgnoringCase(text.substr(0, word.size()), word);
}
bool EndsWith(std::string_view text, std::string_view word) {
  return text.size() >= word.size() && core::EqualsIgnoringCase(text.substr(text.size() - word.size()), word);
}
// Bytes from 0x80 up are parts of UTF-8 characters and count as letters, so a word before an
// accented letter isn't taken as whole.
bool IsLetter(char c) { return std::isalpha(static_cast<unsigned char>(c)) || (c & 0x80); }
bool IsDigit(char c) { return c >= '0' && c <= '9'; }

bool TakeBlank(std::string_view& text) {
  if (!text.starts_with(' ')) return false;
  text.remove_prefix(1);
  return true;
}

// Takes a whole word off the text, so that "iPhone Sean" doesn't become "an".
bool TakeWord(std::string_view& text, std::string_view word) {
  if (!StartsWith(text, word) || (text.size() > word.size() && IsLetter(text[word.size()]))) return false;
  text.remove_prefix(word.size());
  return true;
}

// The length of the device's name at the start of the text; 0 when there is none.
size_t ModelLength(std::string_view text) {
  for (std::string_view device : {"iPhone", "iPad", "iPod"}) {
    if (!StartsWith(text, device)) continue;
    std::string_view rest = text.substr(device.size());
    // The blank is tried on a copy, so that it goes with the model only if digits follow. In
    // "iPhone 6s Plus de Ana" the model is the first 14 bytes.
    std::string_view number = rest;
    TakeBlank(number);
    const size_t digits = std::ranges::find_if_not(number, IsDigit) - number.begin();
    if (digits > 0) {
      rest = number.substr(digits);
      TakeWord(rest, "s");
    }
    // Each word is optional and tried once, in this order, with the blank before it. A blank
    // without such a word stays in the text.
    for (std::string_view word : {"Plus", "touch", "SE", "air", "mini"}) {
      std::string_view after = rest;
      TakeBlank(after);
      if (TakeWord(after, word)) rest = after;
    }
    return text.size() - rest.size();
  }
  return 0;
}

void TakePreposition(std::string_view& text) {
  TakeBlank(text);
  // This one is joined to the name, as in "d'Ana", so it needs no end of word.
  if (StartsWith(text, "d'")) {
    text.remove_prefix(2);
  } else {
    for (std::string_view word : {"da", "do", "de", "di", "od", "'u", "u", "van", "von"})
      if (TakeWord(text, word)) break;
  }
  TakeBlank(text);
}

}  // namespace

std::string StringFormatter::SanitizeDeviceName(std::string_view input) {
  std::string name;
  while (!input.empty()) {
    const size_t model = ModelLength(input);
    if (model == 0) {
      name += input.front();
      input.remove_prefix(1);
      continue;
    }
    // The blank must go first, or the name wouldn't end with the possessive.
    if (name.ends_with(' ')) name.pop_back();
    for (std::string_view possessive : {"'s", "’s"})
      if (EndsWith(name, possessive)) name.resize(name.size() - possessive.size());
    input.remove_prefix(model);
    TakePreposition(input);
  }
  // Trims before it cuts, so that spaces at the start don't use up the ten characters.
  return std::string(core::utf8::Prefix(Trim(name), 10));
}

std::string_view StringFormatter::Trim(std::string_view text) {
  const size_t first = text.find_first_not_of(' ');
  if (first == std::string_view::npos) return {};
  // Some character isn't a space here, so the search from the end finds one too.
  return text.substr(first, text.find_last_not_of(' ') - first + 1);
}

std::string StringFormatter::WithoutEmojis(std::string_view text) {
  constexpr char32_t Joiner = 0x200D, EmojiStyle = 0xFE0F, Keycap = 0x20E3;
  const std::u32string characters = core::utf8::Characters(text);
  // Gives 0 past the end, so that the tests can look ahead without checking the length.
  const auto at = [&](size_t i) { return i < characters.size() ? characters[i] : U'\0'; };
  const auto isTag = [](char32_t c) { return c >= 0xE0020 && c <= 0xE007F; };  // spells the flags of regions
  std::string left;
  for (size_t i = 0; i < characters.size();) {
    const char32_t c = characters[i];
    if (c < 0x80) {  // digits, # and * are emojis as keycaps only
      // The style mark between the key and the keycap sign is optional. Without the sign, the
      // digit is kept as text.
      const size_t next = at(i + 1) == EmojiStyle ? i + 2 : i + 1;
      if (at(next) == Keycap && u_hasBinaryProperty(c, UCHAR_EMOJI)) {
        i = next + 1;
        continue;
      }
    } else if (u_hasBinaryProperty(c, UCHAR_EMOJI)) {
      ++i;
      while (at(i) == EmojiStyle || isTag(at(i))) ++i;
      // Drops the joiner only between two emojis. The next round then drops the second one, so a
      // joined family disappears piece by piece.
      if (at(i) == Joiner && u_hasBinaryProperty(at(i + 1), UCHAR_EMOJI)) ++i;
      continue;
    }
    core::utf8::Append(left, c);
    ++i;
  }
  return left;
}

std::string StringFormatter::WithoutRichText(std::string_view text) {
  std::string plain;
  while (!text.empty()) {
    const size_t open = text.find('<');
    const size_t close = open == std::string_view::npos ? open : text.find('>', open);
    // A '<' that is never closed is no tag: "a < b" stays as it is, while "<b>Hi</b>" gives "Hi".
    if (close == std::string_view::npos) return plain.append(text);
    plain.append(text.substr(0, open));
    text.remove_prefix(close + 1);
  }
  return plain;
}

std::string StringFormatter::WithoutNewLine(std::string_view text) {
  std::string line(text);
  std::erase_if(line, [](char c) { return c == '\r' || c == '\n'; });
  return line;
}

}  // namespace foundation
