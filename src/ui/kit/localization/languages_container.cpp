/*
 * Holds the tables of texts for at most two languages, the preferred and the fallback one. Both
 * must be set before texts are added, because texts of other languages are ignored. Lookups return
 * references into the tables, so these are valid only until the tables change.
 */
#include "ui/kit/localization/languages_container.h"

namespace ui {

std::optional<LanguagesContainer::RawValue> LanguagesContainer::TryGetRawValue(
    std::string_view requestedLanguageId, std::string_view key) const {
  auto language = _languages.find(requestedLanguageId);
  // The fallback replaces a whole missing table, not a single missing key.
  if (language == _languages.end()) language = _languages.find(_fallbackLanguageId);
  if (language == _languages.end()) return std::nullopt;
  const auto text = language->second.find(key);
  if (text == language->second.end()) return std::nullopt;
  return RawValue{text->second, language->first};
}

const LanguageData* LanguagesContainer::TryGetLanguage(std::string_view languageId) const {
  const auto language = _languages.find(languageId);
  return language == _languages.end() ? nullptr : &language->second;
}

void LanguagesContainer::AddLanguage(const std::string& languageId, const LanguageData& texts) {
  // Empty texts must not create a table, because its mere presence would keep TryGetRawValue from
  // using the fallback.
  if (texts.empty() || (languageId != _preferredLanguageId && languageId != _fallbackLanguageId)) return;
  LanguageData& language = _languages[languageId];
  for (const auto& [key, text] : texts) language.insert_or_assign(key, text);
}

void LanguagesContainer::SetPreferredLanguage(const std::string& languageId, const std::string& fallback) {
  _preferredLanguageId = languageId;
  _fallbackLanguageId = fallback;
  std::erase_if(_languages, [&](const auto& language) {
    return language.first != languageId && language.first != fallback;
  });
}

}  // namespace ui
