#pragma once

#include "engine/core/ordered_map.h"

namespace ui {

// The texts of one language by their keys.
using LanguageData = core::OrderedMap<std::string, std::string>;

// The texts in memory, in the player's language and in a fallback language. The fallback is only used while
// the texts in the player's language aren't loaded.
class LanguagesContainer {
 public:
  struct RawValue {
    const std::string& text;
    const std::string& languageId;  // the language whose table has the text
  };
  std::optional<RawValue> TryGetRawValue(std::string_view requestedLanguageId, std::string_view key) const;
  const LanguageData* TryGetLanguage(std::string_view languageId) const;

  // Adds texts to a language. No-op unless it is the preferred or the fallback language.
  void AddLanguage(const std::string& languageId, const LanguageData& texts);
  // Forgets all other languages.
  void SetPreferredLanguage(const std::string& languageId, const std::string& fallback);

 private:
  std::map<std::string, LanguageData, std::less<>> _languages;
  std::string _preferredLanguageId = " ", _fallbackLanguageId = " ";
};

}  // namespace ui
