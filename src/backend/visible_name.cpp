/*
 * Checks a name by its code points: a single one from the forbidden ranges rejects it, and so does
 * a name made up only of blanks.
 */
#include "backend/visible_name.h"

#include "engine/core/utf8.h"

namespace backend {

bool IsVisibleName(std::string_view name) {
  using Range = std::pair<char32_t, char32_t>;
  // U+200C and U+200D count as blank but may stand between other characters.
  constexpr Range spaces[] = {{' ', ' '},       {0xA0, 0xA0},     {0x2000, 0x200D}, {0x202F, 0x202F},
                              {0x205F, 0x205F}, {0x2800, 0x2800}, {0x3000, 0x3000}};
  constexpr Range forbidden[] = {{0, 0x1F},        {0x7F, 0x7F},     {0x200B, 0x200B}, {0x200E, 0x200F},
                                 {0x202A, 0x202E}, {0x2060, 0x2069}, {0x3164, 0x3164}, {0xFEFF, 0xFEFF}};
  const auto isIn = [](std::span<const Range> ranges) {
    return [ranges](char32_t c) {
      return std::ranges::any_of(ranges, [&](const Range& r) { return r.first <= c && c <= r.second; });
    };
  };
  const std::u32string characters = core::utf8::Characters(name);
  // An empty name fails too, as all_of is true of no characters.
  return std::ranges::none_of(characters, isIn(forbidden)) && !std::ranges::all_of(characters, isIn(spaces));
}

}  // namespace backend
