#include "ui/kit/localization/data_loader.h"

#include "ui/kit/localization/localization.h"
#include "ui/kit/localization/selected_language_cache.h"

namespace ui {
namespace {

// Newer texts replace those that the program came with, key by key.
void LoadBuiltAndDownloadedLanguage(const std::string& id) {
  LanguagesContainer& languages = DataHolder::LanguagesContainer;
  languages.AddLanguage(id, FileProvider::ReadBuiltLanguage(id));
  languages.AddLanguage(id, FileProvider::ReadDownloadedLanguage(id, DataHolder::MetaDataVersion));
}

}  // namespace

void DataLoader::LoadMetaData() {
  if (DataHolder::HasMetaData()) return;
  const auto data = FileProvider::ReadBuiltMetaData();
  if (!data) return;
  DataHolder::MetaDataVersion = data->qel_i18n_version;
  DataHolder::MetaDataLanguageInfos.clear();
  for (const std::string& id : data->build_time_languages)
    DataHolder::MetaDataLanguageInfos.push_back(LanguageInfo::FromId(id));
}

void DataLoader::LoadLanguageStrings() {
  LoadMetaData();
  const std::string fallback = SelectedLanguageCache::GetDefaultLanguageId();
  const std::string selected = SelectedLanguageCache::GetSelectedLanguageId();
  if (!fallback.empty()) LoadBuiltAndDownloadedLanguage(fallback);
  if (!selected.empty() && selected != fallback) LoadBuiltAndDownloadedLanguage(selected);
  Localization::StringsLoaded();
}

void DataLoader::SetPreferredLanguage(const std::string& languageId) {
  LoadMetaData();
  const std::string selected = SelectedLanguageCache::GetSelectedLanguageId();
  if (languageId == selected && DataHolder::LanguagesContainer.TryGetLanguage(languageId)) return;
  SelectedLanguageCache::SetSelectedLanguageId(languageId);
  DataHolder::LanguagesContainer.SetPreferredLanguage(languageId,
                                                      SelectedLanguageCache::GetDefaultLanguageId());
  LoadLanguageStrings();
  Localization::LanguageChanged();
}

}  // namespace ui
