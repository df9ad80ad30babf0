/*
 * Maps locale ids to the languages that the game knows. An id is compared in lower case with each
 * entry of a list, and the first match wins. Most languages match by the start of the id, while
 * Chinese is told apart by script and region. An id without a match still yields a usable record,
 * of the language Unknown.
 */
#include "ui/kit/localization/language_info.h"

#include "engine/core/utf8.h"

namespace ui {

std::span<const LanguageInfo> LanguageInfo::KnownLanguages() {
  using enum LanguageEnum;
  // The entries have no Id, since that depends on the locale asked for; FromId fills it in.
  // Matches compares CultureInfo with a lower-case id, so a new code must be in lower case unless
  // its language gets its own case there.
  static const std::vector<LanguageInfo> languages = {
      {German, "Deutsch", "de"},
      {English, "English", "en"},
      {Spanish, "Español", "es"},
      {French, "Français", "fr"},
      {Italian, "Italiano", "it"},
      {Portuguese, "Português", "pt"},
      {Russian, "Pусский", "ru"},
      {Turkish, "Türkçe", "tr"},
      {Arabic, "العربية", "ar"},
      {Japanese, "日本語", "ja"},
      {ChineseSimplified, "简体中文", "zh-Hans"},
      {ChineseTraditional, "繁體中文", "zh-Hant"},
      {Korean, "한국어", "ko"},
      {Romanian, "Română", "ro"},
      {Ukrainian, "Українська", "uk"},
  };
  return languages;
}

bool LanguageInfo::Matches(std::string_view id) const {
  const std::string given = core::utf8::ToLower(id);
  const std::string_view text = given;
  const auto isFromOneOf = [](std::string_view part, auto... regions) {
    return (part.starts_with(regions) || ...);
  };
  switch (Language) {
    case LanguageEnum::ChineseSimplified:
      // The region outweighs the script: "zh-Hans-TW" leaves "-tw" after the first seven
      // characters, so it is refused here and accepted as traditional below. The first test also
      // ensures that substr(7) stays within the text.
      return text.starts_with("zh-hans") && !isFromOneOf(text.substr(7), "-tw", "-hk", "-mo");
    case LanguageEnum::ChineseTraditional: {
      if (!text.starts_with("zh-")) return false;
      const std::string_view rest = text.substr(3);
      return rest.starts_with("hant") || rest.find("tw") != rest.npos || rest.find("hk") != rest.npos ||
             rest.find("mo") != rest.npos;
    }
    case LanguageEnum::Unknown: return text.starts_with(core::utf8::ToLower(Id));
    default: return text.starts_with(CultureInfo);
  }
}

// The result points into `languages`, so it is valid only as long as their storage is unchanged.
const LanguageInfo* LanguageInfo::FindLanguageInfo(std::span<const LanguageInfo> languages,
                                                   std::string_view id) {
  const auto found = std::ranges::find_if(languages, [&](const LanguageInfo& l) { return l.Matches(id); });
  return found == languages.end() ? nullptr : &*found;
}

const LanguageInfo* LanguageInfo::FindLanguageInfo(std::span<const LanguageInfo> languages,
                                                   LanguageEnum language) {
  const auto found = std::ranges::find(languages, language, &LanguageInfo::Language);
  return found == languages.end() ? nullptr : &*found;
}

// Without a '-', find returns npos and the whole id is the result. The view refers to the caller's
// characters.
std::string_view LanguageInfo::GetCultureNameFromId(std::string_view id) {
  return id.substr(0, id.find('-'));
}

LanguageInfo LanguageInfo::FromId(std::string_view id) {
  LanguageInfo info;
  if (const LanguageInfo* known = FindLanguageInfo(KnownLanguages(), id)) {
    info = *known;
  } else {
    info.DisplayName = id;
    info.CultureInfo = GetCultureNameFromId(id);
  }
  // Set after the copy, which would overwrite it. "pt-BR" gives Portuguese with the culture "pt"
  // and the Id "pt-BR"; "nl-BE" gives Unknown with the name "nl-BE" and the culture "nl".
  info.Id = id;
  return info;
}

}  // namespace ui
