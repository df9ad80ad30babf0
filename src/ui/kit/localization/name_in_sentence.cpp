/*
 * Removes angle brackets from a name, makes other brackets round if the selected language runs
 * from the right, and encloses the name in direction marks where needed.
 */
#include "ui/kit/localization/name_in_sentence.h"

#include "engine/core/utf8.h"
#include "ui/kit/localization/localization.h"
#include "ui/kit/localization/localization_support.h"

namespace ui {

std::string NameInSentence(std::string name) {
  std::erase_if(name, [](char c) { return c == '<' || c == '>'; });
  const bool isInArabic = LocalizationSupport::IsRightToLeft(Localization::GetSelectedLanguageEnum());
  if (isInArabic)  // there, texts in these brackets count as tags
    for (char& c : name) c = c == '[' || c == '{' ? '(' : c == ']' || c == '}' ? ')' : c;
  const auto mayGoLeft = [](char32_t c) { return c >= 0x590; };
  // In a left-to-right language, "José" stays without marks, as é is U+00E9. The limit is where
  // the Hebrew block begins.
  const bool needsMarks = isInArabic || std::ranges::any_of(core::utf8::Characters(name), mayGoLeft);
  const std::string mark = "\u200E";  // left to right
  return needsMarks && !name.empty() ? mark + name + mark : name;
}

}  // namespace ui
