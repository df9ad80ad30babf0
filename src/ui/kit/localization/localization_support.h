#pragma once

#include "ui/kit/localization/language_info.h"

namespace ui {

// Prepares texts of languages that are written from the right with joined letters. Tags, placeholders and
// line breaks stay intact.
class LocalizationSupport {
 public:
  using ProcessorFunction = std::function<std::string(std::string_view)>;

  static bool NeedsSupport(LanguageEnum language) { return language == LanguageEnum::Arabic; }
  static bool IsRightToLeft(LanguageEnum language) { return language == LanguageEnum::Arabic; }

  // Returns the text in reading order for widgets that write from the right (`forRTL`), otherwise in visual
  // order, from left to right.
  static std::string ApplyLanguageSupport(std::string_view text, LanguageEnum language, bool forRTL);
  // `processor` joins the letters and returns them in visual order, from left to right. It gets no tags.
  static std::string ProcessWithSpecialCharacters(std::string_view text, const ProcessorFunction& processor,
                                                  bool forRTL);

  // <color="#FF0000"> becomes <color=#FF0000>.
  static std::string RemoveUnnecessaryHtmlQuotes(std::string text);
};

struct ArabicTextUtils {
  // True if the text contains any Arabic letter.
  static bool IsArabic(std::string_view text);
};

}  // namespace ui
