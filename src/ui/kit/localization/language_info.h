#pragma once

#include "engine/core/enumeration.h"

namespace ui {

ENUM(LanguageEnum, int32_t, English, Portuguese, ChineseSimplified, ChineseTraditional, Japanese, Spanish,
     Korean, Italian, Turkish, French, German, Russian, Arabic, Romanian, Ukrainian, Unknown)

// A language that the game is offered in. Its id is a locale, such as "pt-BR".
struct LanguageInfo {
  LanguageEnum Language = LanguageEnum::Unknown;
  std::string DisplayName;  // as its speakers call it
  std::string CultureInfo;  // whose rules for letters and names of months hold
  std::string Id;

  bool IsRightToLeft() const { return Language == LanguageEnum::Arabic; }

  // Any id gives a language: one that the game doesn't know is called by its id.
  static LanguageInfo FromId(std::string_view id);
  static std::span<const LanguageInfo> KnownLanguages();

  // The first of the languages that the id belongs to, or that the enumeration names; null when there is
  // none.
  static const LanguageInfo* FindLanguageInfo(std::span<const LanguageInfo> languages, std::string_view id);
  static const LanguageInfo* FindLanguageInfo(std::span<const LanguageInfo> languages, LanguageEnum language);
  static std::string_view GetCultureNameFromId(std::string_view id);  // "pt" of "pt-BR"

 private:
  bool Matches(std::string_view id) const;
};

}  // namespace ui
