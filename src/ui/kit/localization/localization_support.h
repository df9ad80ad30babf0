#pragma once

#include "ui/kit/localization/language_info.h"

namespace ui {

// Prepares texts of languages whose letters join and run from the right. Tags, holes and line breaks stay
// whole.
class LocalizationSupport {
 public:
  using ProcessorFunction = std::function<std::string(std::string_view)>;

  static bool NeedsSupport(LanguageEnum language) { return language == LanguageEnum::Arabic; }
  static bool IsRightToLeft(LanguageEnum language) { return language == LanguageEnum::Arabic; }

  // In reading order for widgets that write from the right (`forRTL`), otherwise as it looks from the left.
  static std::string ApplyLanguageSupport(std::string_view text, LanguageEnum language, bool forRTL);
  // The processor joins letters and puts them as they look from the left. It gets no tags.
  static std::string ProcessWithSpecialCharacters(std::string_view text, const ProcessorFunction& processor,
                                                  bool forRTL);

  // <color="#FF0000"> becomes <color=#FF0000>.
  static std::string RemoveUnnecessaryHtmlQuotes(std::string text);
};

struct ArabicTextUtils {
  // Any Arabic letter makes a text Arabic.
  static bool IsArabic(std::string_view text);
};

}  // namespace ui
