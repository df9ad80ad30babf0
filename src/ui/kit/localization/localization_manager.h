#pragma once

#include "ui/kit/localization/data_loader.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localization/selected_language_cache.h"

namespace ui {

// The selected language and its texts, for modules that use nothing else of the localization.
class LocalizationManager {
 public:
  static LocalizationManager& Instance() {
    static LocalizationManager manager;
    return manager;
  }

  static void Initialize() { DataLoader::LoadMetaData(); }
  static bool IsSelectedLanguageLeftToRight() {
    const LanguageInfo* language = SelectedLanguageCache::GetSelectedLanguageInfo();
    return !language || !language->IsRightToLeft();
  }
  static LanguageData GetCurrentLanguageStrings() {  // by key; empty before they are loaded
    const LanguageData* texts =
        DataHolder::LanguagesContainer.TryGetLanguage(SelectedLanguageCache::GetSelectedLanguageId());
    return texts ? *texts : LanguageData();
  }
  static std::string GetLocalizedString(std::string_view key, Localizer::TokenList args = {}) {
    return Localizer::Localize(key, args).Text;
  }
};

}  // namespace ui
