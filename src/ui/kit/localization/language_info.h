#pragma once

#include "engine/core/enumeration.h"

namespace ui {

ENUM(LanguageEnum, int32_t, English, Portuguese, ChineseSimplified, ChineseTraditional, Japanese, Spanish,
     Korean, Italian, Turkish, French, German, Russian, Arabic, Romanian, Ukrainian, Unknown)

// A language that the game is offered in. Its id is a locale, such as "pt-BR".
struct LanguageInfo {
  LanguageEnum Language = LanguageEnum::Unknown;
  std::string DisplayName;  // as its speakers call it
  std::string CultureInfo;  // the locale for upper case and names of months
  std::string Id;

  bool IsRightToLeft() const { return Language == LanguageEnum::Arabic; }

  // Accepts any id: a language that the game doesn't know gets its id as its name.
  static LanguageInfo FromId(std::string_view id);
  static std::span<const LanguageInfo> KnownLanguages();

  // Returns the first of `languages` that matches, or null if none does.
  static const LanguageInfo* FindLanguageInfo(std::span<const LanguageInfo> languages, std::string_view id);
  static const LanguageInfo* FindLanguageInfo(std::span<const LanguageInfo> languages, LanguageEnum language);
  static std::string_view GetCultureNameFromId(std::string_view id);  // "pt" of "pt-BR"

 private:
  bool Matches(std::string_view id) const;
};

}  // namespace ui
