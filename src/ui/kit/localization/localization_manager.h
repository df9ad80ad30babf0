#pragma once

#include "ui/kit/localization/data_loader.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localization/selected_language_cache.h"

namespace ui {

// The selected language behind one object, for modules that know no more of texts.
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
  static LanguageData GetCurrentLanguageStrings() {  // by key; none before they are loaded
    const LanguageData* texts =
        DataHolder::LanguagesContainer.TryGetLanguage(SelectedLanguageCache::GetSelectedLanguageId());
    return texts ? *texts : LanguageData();
  }
  static std::string GetLocalizedString(std::string_view key, Localizer::TokenList args = {}) {
    return Localizer::Localize(key, args).Text;
  }
};

}  // namespace ui
