#pragma once

#include "engine/core/ordered_map.h"

namespace ui {

// The texts of one language by their keys.
using LanguageData = core::OrderedMap<std::string, std::string>;

// The texts in memory: those of the player's language, and of the one that stands in for it until it is
// loaded.
class LanguagesContainer {
 public:
  struct RawValue {
    const std::string& text;
    const std::string& languageId;  // whose table it came from
  };
  std::optional<RawValue> TryGetRawValue(std::string_view requestedLanguageId, std::string_view key) const;
  const LanguageData* TryGetLanguage(std::string_view languageId) const;

  // Adds to the language's texts. Languages other than the two are ignored.
  void AddLanguage(const std::string& languageId, const LanguageData& texts);
  // Forgets all other languages.
  void SetPreferredLanguage(const std::string& languageId, const std::string& fallback);

 private:
  std::map<std::string, LanguageData, std::less<>> _languages;
  std::string _preferredLanguageId = " ", _fallbackLanguageId = " ";
};

}  // namespace ui
