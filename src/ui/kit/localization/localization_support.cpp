/*
 * Turns Arabic text into joined letters in the order that a widget needs. A text is split at line
 * breaks and '|', and each line at its tags and placeholders, so that only the words between them
 * are processed. FriBidi joins and orders each piece from left to right; for widgets that write
 * from the right, the pieces are then reversed letter by letter.
 */
#include "ui/kit/localization/localization_support.h"

#include <fribidi/fribidi.h>

#include "engine/core/utf8.h"

namespace ui {
namespace {

constexpr char32_t kLeftToRight = 0x200E;

// Marks numbers in Arabic text, so that signs and units stay on the same side as in other languages, and
// pairs stay in order: "-20 %", "3×", "8 / 30".
std::u32string KeepNumbersWhole(const std::u32string& text) {
  const auto isSign = [](char32_t c) { return c == '+' || c == '-' || c == U'−'; };
  const auto isUnit = [](char32_t c) { return c == '%' || c == U'×'; };
  const auto isDigit = [&](size_t i) { return i < text.size() && text[i] >= '0' && text[i] <= '9'; };
  std::u32string marked;
  for (size_t i = 0, end; i < text.size(); i = end) {
    // A sign right after a digit is a dash: in "24-26" nothing is marked.
    const bool hasSign = isSign(text[i]) && (i == 0 || !isDigit(i - 1));
    end = i + hasSign;
    // The sign belongs to the number in "+ 5%", but not in "24 - 26".
    if (hasSign && i == 0 && text.size() > 1 && text[1] == ' ') ++end;
    // No number follows, so a skipped sign or space is taken back and a single character is
    // copied.
    if (!isDigit(end)) {
      end = i + 1;
      marked += text[i];
      continue;
    }
    // A dot or comma counts only before another digit, so "1,234.5" is one number but the full
    // stop after "5." stays outside.
    const auto passNumber = [&] {
      while (isDigit(end) || (isDigit(end + 1) && (text[end] == '.' || text[end] == ','))) ++end;
    };
    passNumber();
    const size_t first = end;
    // In "8 / 30", `end` is 1 and the digit at 4 confirms the pair; `end` then moves to 6. The
    // loop also takes longer chains.
    while (isDigit(end + 3) && text.compare(end, 3, U" / ") == 0) {
      end += 3;
      passNumber();
    }
    const bool isPair = end > first;
    // Looks past one space for a unit. `end` moves only if there is one, so otherwise the space is
    // left for the next round.
    const size_t unit = end + (end < text.size() && text[end] == ' ');
    const bool hasUnit = unit < text.size() && isUnit(text[unit]);
    if (hasUnit) end = unit + 1;
    const bool isWhole = hasSign || hasUnit || isPair;
    if (isWhole) marked += kLeftToRight;
    marked.append(text, i, end - i);
    if (isWhole) marked += kLeftToRight;
  }
  return marked;
}

std::string JoinArabic(std::string_view text) {
  std::u32string letters = KeepNumbersWhole(core::utf8::Characters(text));
  const auto isVowelMark = [](char32_t c) { return (c >= 0x64B && c <= 0x65F) || c == 0x670; };
  std::erase_if(letters, isVowelMark);
  if (letters.empty()) return {};
  // One element more than the text, for the zero with which FriBidi ends its result.
  std::vector<FriBidiChar> seen(letters.size() + 1);
  // Fixed rather than detected, because a piece between two tags may hold no Arabic letter and
  // still belongs to a line that runs from the right.
  FriBidiParType direction = FRIBIDI_PAR_RTL;
  if (!fribidi_log2vis(reinterpret_cast<const FriBidiChar*>(letters.data()), static_cast<int>(letters.size()),
                       &direction, seen.data(), nullptr, nullptr, nullptr))
    return std::string(text);
  letters.assign(seen.begin(), seen.end() - 1);
  std::erase(letters, FRIBIDI_CHAR_FILL);  // left where two letters became one
  // The marks have done their work once the order is settled, and must not reach the widget.
  std::erase(letters, kLeftToRight);
  return core::utf8::Text(letters);
}

// Reverses characters, not bytes, which would break UTF-8. "20" becomes "02", which a widget that
// writes from the right shows as "20".
std::string Reversed(const std::string& text) {
  std::u32string letters = core::utf8::Characters(text);
  std::ranges::reverse(letters);
  return core::utf8::Text(letters);
}

// Returns the length of the tag or placeholder at the start of `text`, or 0 if there is none.
size_t TagLength(std::string_view text) {
  const auto upTo = [&](char close) {
    const size_t end = text.find(close);
    return end == text.npos ? 0 : end + 1;
  };
  if (text[0] == '[') return upTo(']');
  if (text[0] == '{') return upTo('}');
  const bool isMarkup = text.size() > 1 && text[0] == '<' && (text[1] == '/' || std::isalpha(text[1] & 0x7F));
  return isMarkup ? upTo('>') : 0;
}

std::string ProcessLine(std::string_view line, const LocalizationSupport::ProcessorFunction& processor,
                        bool forRTL) {
  std::vector<std::string> pieces;
  std::vector<std::string_view> tags;
  size_t begin = 0;
  for (size_t i = 0; i < line.size();) {
    if (const size_t length = TagLength(line.substr(i))) {
      pieces.push_back(processor(line.substr(begin, i - begin)));
      tags.push_back(line.substr(i, length));
      begin = i += length;
    } else {
      ++i;
    }
  }
  // Added even if empty, so there is one piece more than tags. For "A<b>B</b>C" from left to
  // right, the pieces A, B, C are reversed and give "C<b>B</b>A", with B still in bold.
  pieces.push_back(processor(line.substr(begin)));
  if (forRTL)
    std::ranges::transform(pieces, pieces.begin(), Reversed);
  else
    std::ranges::reverse(pieces);  // the tags keep their order, so that pairs still surround the same words

  std::string processed = pieces[0];
  for (size_t i = 0; i < tags.size(); ++i) processed.append(tags[i]).append(pieces[i + 1]);
  return processed;
}

}  // namespace

std::string LocalizationSupport::ApplyLanguageSupport(std::string_view text, LanguageEnum language,
                                                      bool forRTL) {
  return NeedsSupport(language) ? ProcessWithSpecialCharacters(text, JoinArabic, forRTL) : std::string(text);
}

std::string LocalizationSupport::ProcessWithSpecialCharacters(std::string_view text,
                                                              const ProcessorFunction& processor,
                                                              bool forRTL) {
  std::string processed;
  while (true) {
    // The separators stay where they are, so lines keep their order from top to bottom and only
    // the content of each changes.
    const size_t end = text.find_first_of("\r\n|");
    processed += ProcessLine(text.substr(0, end), processor, forRTL);
    if (end == text.npos) return processed;
    processed += text[end];
    text.remove_prefix(end + 1);
  }
}

std::string LocalizationSupport::RemoveUnnecessaryHtmlQuotes(std::string text) {
  constexpr std::string_view Quoted = "<color=\"#";
  for (size_t tag = text.find(Quoted); tag != text.npos; tag = text.find(Quoted, tag + 1)) {
    const size_t end = text.find('>', tag);
    // If no '>' follows this tag, none follows a later one either.
    if (end == text.npos) break;
    text.erase(std::remove(text.begin() + tag, text.begin() + end, '"'), text.begin() + end);
  }
  return text;
}

bool ArabicTextUtils::IsArabic(std::string_view text) {
  // The last two ranges hold joined letter forms, so text that JoinArabic has processed is
  // recognised as well.
  return std::ranges::any_of(core::utf8::Characters(text), [](char32_t c) {
    return (c >= 0x600 && c <= 0x6FF) || (c >= 0x750 && c <= 0x77F) || (c >= 0xFB50 && c <= 0xFC3F) ||
           (c >= 0xFE70 && c <= 0xFEFC);
  });
}

}  // namespace ui
