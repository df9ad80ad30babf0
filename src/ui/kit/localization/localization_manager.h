#pragma once

#include "ui/kit/localization/data_loader.h"
#include "ui/kit/localization/localization.h"
#include "ui/kit/localization/localizer.h"

namespace ui {

// The localization as older screens know it.
struct LocalizationManager {
  static void Initialize() { DataLoader::LoadMetaData(); }
  static bool IsSelectedLanguageLeftToRight() {
    const LanguageInfo* language = Localization::GetSelectedLanguageInfo();
    return !language || !language->IsRightToLeft();
  }
  static LanguageData GetCurrentLanguageStrings() {  // none until they are loaded
    const auto* texts = DataHolder::LanguagesContainer.TryGetLanguage(Localization::GetSelectedLanguageId());
    return texts ? *texts : LanguageData();
  }
  static std::string GetLocalizedString(std::string_view key, Localizer::TokenList tokens = {}) {
    return Localizer::Localize(key, tokens).Text;
  }
};

}  // namespace ui
