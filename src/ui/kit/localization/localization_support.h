#pragma once

#include "ui/kit/localization/language_info.h"

namespace ui {

// Prepares texts of languages whose letters join and run from the right, keeping tags, holes and line breaks.
class LocalizationSupport {
 public:
  using ProcessorFunction = std::string (*)(std::string_view);

  static bool NeedsSupport(LanguageEnum language) { return language == LanguageEnum::Arabic; }
  static bool IsRightToLeft(LanguageEnum language) { return language == LanguageEnum::Arabic; }

  // In reading order for widgets that write from the right (`forRTL`), otherwise as it looks from the left.
  static std::string ApplyLanguageSupport(std::string_view text, LanguageEnum language, bool forRTL);
  static std::string ProcessWithSpecialCharacters(std::string_view text, ProcessorFunction processor,
                                                  bool forRTL);

  // <color="#FF0000"> becomes <color=#FF0000>.
  static std::string RemoveUnnecessaryHtmlQuotes(std::string text);
};

}  // namespace ui
