/*
 * Reads and writes UTF-8 one character at a time. The functions that walk a text do so through
 * Take, which uses up at least one byte per call, so their loops end even on broken input. Append
 * is its counterpart for writing. Take reads the first byte unchecked, so its text must not be
 * empty.
 */
#include "engine/core/utf8.h"

namespace core::utf8 {
namespace {

// Ranges of letters whose other case is a fixed distance away, or in which upper and lower case alternate.
struct CaseRange {
  char32_t first, last;  // of the upper-case letters
  char32_t distance;     // 1: upper and lower alternate
};
constexpr CaseRange kCases[] = {
    {'A', 'Z', 32},     {0xC0, 0xD6, 32},   {0xD8, 0xDE, 32},   {0x100, 0x12E, 1},  {0x132, 0x136, 1},
    {0x139, 0x147, 1},  {0x14A, 0x176, 1},  {0x179, 0x17D, 1},  {0x386, 0x386, 38}, {0x388, 0x38A, 37},
    {0x38C, 0x38C, 64}, {0x38E, 0x38F, 63}, {0x391, 0x3A1, 32}, {0x3A3, 0x3AB, 32}, {0x400, 0x40F, 80},
    {0x410, 0x42F, 32}, {0x460, 0x480, 1},  {0x48A, 0x4BE, 1},  {0x4D0, 0x52E, 1},  {0x1E00, 0x1E94, 1},
    {0x1EA0, 0x1EFE, 1}};

template <bool upper>
std::string ChangeCase(std::string_view text) {
  std::string out;
  out.reserve(text.size());
  while (!text.empty()) {
    char32_t c = Take(text);
    for (const auto& [first, last, distance] : kCases) {
      // The bounds are those of the letters to be changed: for upper case, 'A' to 'Z' plus 32 is
      // 'a' to 'z'. In an alternating range only every second character counts: 0x101 becomes
      // 0x100, while 0x102 is at an odd offset and stays.
      const char32_t from = upper ? first + distance : first, to = upper ? last + distance : last;
      if (c < from || c > to || (distance == 1 && (c - from) % 2)) continue;
      c = upper ? c - distance : c + distance;
      break;
    }
    // The capital lies outside the Latin range that covers its neighbours, at a distance no row of
    // the table has.
    if (upper && c == 0xFF) c = 0x178;
    if (upper && c == 0x3C2) c = 0x3A3;  // the sigma at a word's end
    Append(out, c);
  }
  return out;
}

}  // namespace

char32_t Take(std::string_view& text) {
  const auto byte = [&](size_t i) { return static_cast<uint8_t>(text[i]); };
  const uint8_t lead = byte(0);
  // Zero marks a byte that can't begin a character: a continuation byte (0x80 to 0xBF), or a lead
  // that could only give an overlong form (0xC0, 0xC1) or a value past 0x10FFFF (0xF5 and up).
  const size_t length = lead < 0x80   ? 1
                        : lead < 0xC2 ? 0
                        : lead < 0xE0 ? 2
                        : lead < 0xF0 ? 3
                        : lead < 0xF5 ? 4
                                      : 0;
  // The mask strips the length bits from the lead: for two bytes, 0x7F >> 2 is 0x1F, which leaves
  // five bits of the character.
  char32_t c = length == 1 ? lead : lead & (0x7F >> length);
  bool valid = length > 0 && length <= text.size();
  for (size_t i = 1; valid && i < length; ++i) {
    valid = (byte(i) & 0xC0) == 0x80;
    c = c << 6 | (byte(i) & 0x3F);
  }
  // Rejects values that a shorter form could hold, surrogates, and those beyond Unicode's last
  // code point.
  if ((length == 3 && (c < 0x800 || (c >= 0xD800 && c < 0xE000))) ||
      (length == 4 && (c < 0x10000 || c > 0x10FFFF))) {
    valid = false;
  }
  text.remove_prefix(valid ? length : 1);
  return valid ? c : kReplacement;
}

void Append(std::string& text, char32_t c) {
  if (c > 0x10FFFF || (c >= 0xD800 && c < 0xE000)) c = kReplacement;
  if (c < 0x80) {
    text += static_cast<char>(c);
    return;
  }
  const int more = c < 0x800 ? 1 : c < 0x10000 ? 2 : 3;
  static constexpr uint8_t kLead[] = {0, 0xC0, 0xE0, 0xF0};
  // 0xE9 needs one more byte: the lead is 0xC0 | 3 = 0xC3, and the loop adds 0x80 | 0x29 = 0xA9.
  text += static_cast<char>(kLead[more] | c >> (6 * more));
  for (int i = more; i-- > 0;) text += static_cast<char>(0x80 | (c >> (6 * i) & 0x3F));
}

bool IsValid(std::string_view text) {
  while (!text.empty()) {
    const size_t before = text.size();
    // A genuine U+FFFD takes three bytes, so a replacement that cost just one stands for a broken
    // byte.
    if (Take(text) == kReplacement && before - text.size() == 1) return false;
  }
  return true;
}

std::string Sanitized(std::string_view text) {
  return IsValid(text) ? std::string(text) : Text(Characters(text));
}

std::u32string Characters(std::string_view text) {
  std::u32string characters;
  while (!text.empty()) characters += Take(text);
  return characters;
}

std::string Text(std::u32string_view characters) {
  std::string text;
  for (const char32_t c : characters) Append(text, c);
  return text;
}

size_t Length(std::string_view text) {
  size_t count = 0;
  for (; !text.empty(); ++count) Take(text);
  return count;
}

size_t Utf16Length(std::string_view text) {
  size_t count = 0;
  while (!text.empty()) count += Take(text) > 0xFFFF ? 2 : 1;
  return count;
}

std::string_view Prefix(std::string_view text, size_t count) {
  std::string_view rest = text;
  while (count-- > 0 && !rest.empty()) Take(rest);
  return text.substr(0, text.size() - rest.size());
}

std::string ToUpper(std::string_view text) { return ChangeCase<true>(text); }
std::string ToLower(std::string_view text) { return ChangeCase<false>(text); }

}  // namespace core::utf8
