/*
 * Writes a number in the style that a CSS name asks for. InDigits looks up each decimal digit in a
 * table, for Roman, Armenian, Georgian and Hebrew numbers, while InLetters counts through an
 * alphabet. Both give an empty text for 0 and below.
 */
#include "platform/pages/list_numbering.h"

#include "engine/core/text.h"
#include "engine/core/utf8.h"

namespace platform {

namespace {

// For 1 to 9, 10 to 90 and so on.
constexpr std::string_view kRomanDigits =
    "I II III IV V VI VII VIII IX X XX XXX XL L LX LXX LXXX XC C CC CCC CD D DC DCC DCCC CM "
    "M MM MMM M(V) (V) (V)M (V)MM (V)MMM M(X)";
// This table and the next two have three places and so end at 999: of 1234, only 234 is written.
constexpr std::string_view kArmenianDigits = "Ա Բ Գ Դ Ե Զ Է Ը Թ Ժ Ի Լ Խ Ծ Կ Հ Ձ Ղ Ճ Մ Յ Ն Շ Ո Չ Պ Ջ";
constexpr std::string_view kGeorgianDigits = "ა ბ გ დ ე ვ ზ ჱ თ ი კ ლ მ ნ ჲ ო პ ჟ რ ს ტ ჳ ფ ქ ღ ყ შ";
constexpr std::string_view kHebrewDigits = "א ב ג ד ה ו ז ח ט י כ ל מ נ ס ע פ צ ק ר ש ת תק תר תש תת תתק";

constexpr std::u32string_view kLatin = U"abcdefghijklmnopqrstuvwxyz";
constexpr std::u32string_view kGreek = U"αβγδεζηθικλμνξοπρστυφχψω";
constexpr std::u32string_view kHiragana =
    U"あいうえおかきくけこさしすせそたちつてとなにぬねのはひふへほまみむめもやゆよらりるれろわゐゑをん";
constexpr std::u32string_view kKatakana =
    U"アイウエオカキクケコサシスセソタチツテトナニヌネノハヒフヘホマミムメモヤユヨラリルレロワヰヱヲン";

// Digits beyond the table's places are left out.
std::string InDigits(int number, std::string_view table) {
  const auto digits = core::Split(table, ' ');
  std::string text;
  // Each place has nine entries, and a 0 adds nothing. 1994 grows from "IV" to "XCIV", "CMXCIV"
  // and "MCMXCIV".
  for (size_t place = 0; number > 0 && place < digits.size(); place += 9, number /= 10)
    if (const int digit = number % 10) text.insert(0, digits[place + size_t(digit) - 1]);
  return text;
}

// a to z, then aa, ab and so on.
std::string InLetters(int number, std::u32string_view letters) {
  std::u32string text;
  // No letter stands for 0, hence the `- 1`. For 28, 27 % 26 = 1 gives "b", then 27 / 26 = 1 gives
  // "a": "ab".
  for (; number > 0; number = (number - 1) / int(letters.size()))
    text.insert(text.begin(), letters[size_t(number - 1) % letters.size()]);
  return core::utf8::Text(text);
}

}  // namespace

std::string ConvertToAlphaNumber(int number, std::string_view style) {
  const std::string name = core::utf8::ToLower(style);
  // The Roman table ends at 9999, so numbers beyond it stay decimal.
  if (name.ends_with("roman") && (number < 0 || number > 9999)) return std::to_string(number);
  if (name == "upper-roman") return InDigits(number, kRomanDigits);
  if (name == "lower-roman") return core::utf8::ToLower(InDigits(number, kRomanDigits));
  if (name == "armenian") return InDigits(number, kArmenianDigits);
  if (name == "georgian") return InDigits(number, kGeorgianDigits);
  if (name == "hebrew") return InDigits(number, kHebrewDigits);
  if (name == "lower-greek") return InLetters(number, kGreek);
  if (name.starts_with("hiragana")) return InLetters(number, kHiragana);
  if (name.starts_with("katakana")) return InLetters(number, kKatakana);
  // Unknown styles end here, too, and get capital letters like "upper-alpha".
  const std::string latin = InLetters(number, kLatin);
  return name == "lower-alpha" || name == "lower-latin" ? latin : core::utf8::ToUpper(latin);
}

}  // namespace platform
