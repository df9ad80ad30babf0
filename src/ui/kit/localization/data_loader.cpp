/*
 * Fills the shared language container in DataHolder with built-in and downloaded texts for the
 * fallback and the selected language. Each public method first makes sure that the metadata is
 * loaded, because downloaded files are read and compared by the version it holds.
 * SetPreferredLanguage stores the choice, and LoadLanguageStrings reads it back to load the texts.
 * DownloadFromRemoteAssetsAsync adds fetched texts to the same container. New texts are announced
 * through Localization::StringsLoaded.
 */
#include "ui/kit/localization/data_loader.h"

#include "engine/core/log.h"
#include "engine/core/utf8.h"
#include "engine/ui/font.h"
#include "ui/kit/localization/localization.h"
#include "ui/kit/localization/selected_language_cache.h"

namespace ui {
namespace {

// Downloaded texts that are newer replace the built-in ones, key by key.
void LoadBuiltAndDownloadedLanguage(const std::string& id) {
  LanguagesContainer& languages = DataHolder::LanguagesContainer;
  std::vector<std::string> sources{id};
  // English goes in first, so that this wording replaces only the keys it has itself.
  if (id == kBoosterWording) sources.insert(sources.begin(), "en");
  // Asked once, before the loop: with two sources, the first AddLanguage would make the language
  // present, and the second source's built-in texts would be skipped.
  const bool hasBuilt = languages.TryGetLanguage(id);
  for (const std::string& source : sources) {
    if (!hasBuilt) languages.AddLanguage(id, FileProvider::ReadBuiltLanguage(source));
    languages.AddLanguage(id, FileProvider::ReadDownloadedLanguage(source, DataHolder::MetaDataVersion));
  }
}

// True for languages that share Chinese characters, but draw them differently.
bool HasOwnGlyphs(const LanguageInfo& info) {
  using enum LanguageEnum;
  return info.Language == Japanese || info.Language == Korean || info.Language == ChineseSimplified ||
         info.Language == ChineseTraditional;
}

// Whether the back end's texts are newer than those that the program came with.
bool IsNewer(const LocalizationInfo& info) {
  const std::string& here = DataHolder::MetaDataVersion;
  const auto version = info.metadata.find(std::string(FileProvider::kVersionKey));
  // Checked before the local version, so a file without a version is refused even when there is
  // nothing local to compare it with.
  if (version == info.metadata.end()) {
    logging::Error(
        "[Orvane.Localization.Internal.DataLoader] File metadata does not contain the qel_i18n_version key, "
        "it means it was updated without the i18n command line tool, ignoring download");
    return false;
  }
  if (here.empty()) {
    logging::Warning(
        "[Orvane.Localization.Internal.DataLoader] Local language version was not found, this implies that "
        "the language is not available locally or it is incomplete (.localization.keep), will download it "
        "from the server.");
    return true;
  }
  try {
    // Equal versions don't count as newer, and neither does a pair of which one can't be parsed.
    return CompareTextVersions(version->second, here) > 0;
  } catch (const core::Format& error) {
    logging::Error(
        "[Orvane.Localization.Internal.DataLoader] Failed to create version objects from strings {0} and "
        "{1}, ignoring remote download: {2}",
        {here, version->second, error.what()});
    return false;
  }
}

}  // namespace

void DataLoader::LoadMetaData() {
  // Metadata that is already there is kept. A failed read below changes nothing.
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
  // An empty id is skipped, and a selected language that is also the fallback is loaded once.
  if (!fallback.empty()) LoadBuiltAndDownloadedLanguage(fallback);
  if (!selected.empty() && selected != fallback) LoadBuiltAndDownloadedLanguage(selected);
  Localization::StringsLoaded();
}

void DataLoader::SetPreferredLanguage(const std::string& languageId) {
  LoadMetaData();
  const std::string selected = SelectedLanguageCache::GetSelectedLanguageId();
  // Being selected isn't enough to return early: the stored choice may name a language whose texts
  // aren't loaded yet.
  if (languageId == selected && DataHolder::LanguagesContainer.TryGetLanguage(languageId)) return;
  // Must come before the calls below, which read the selected language from the cache.
  SelectedLanguageCache::SetSelectedLanguageId(languageId);
  DataHolder::LanguagesContainer.SetPreferredLanguage(languageId,
                                                      SelectedLanguageCache::GetDefaultLanguageId());
  // The font learns the language before LoadLanguageStrings announces the texts, so that text
  // drawn in answer gets the right glyphs.
  if (const LanguageInfo* info = SelectedLanguageCache::GetSelectedLanguageInfo();
      info && HasOwnGlyphs(*info))
    Font::SetLanguage(core::utf8::ToLower(info->CultureInfo));
  LoadLanguageStrings();
}

// `client` is held by reference while the task waits, so it has to live until the task ends.
core::Task<> DataLoader::DownloadFromRemoteAssetsAsync(
    const RemoteAssetsClient& client, std::function<void(const RemoteAssetsClient::Outcome&)> onComplete,
    int32_t requestTimeout) {
  LoadMetaData();
  // Remembered as a copy, because the player can change the language during the download.
  const std::string selected = SelectedLanguageCache::GetSelectedLanguageId();
  const RemoteAssetsClient::Outcome outcome =
      co_await client.DownloadLocalizationFile(selected, IsNewer, requestTimeout);
  if (outcome.status == RemoteAssetsClient::LocalizationStatus::SameLanguageDownloaded) {
    // Texts of a language that is no longer selected aren't added to the container.
    if (SelectedLanguageCache::GetSelectedLanguageId() != selected) {
      logging::Warning(
          "[Orvane.Localization.Internal.DataLoader] The language was changed before it was finished being "
          "downloaded!");
      co_return;
    }
    const LanguageData texts = FileProvider::ReadDownloadedLanguage(selected, DataHolder::MetaDataVersion);
    // An empty result leaves the loaded texts as they are and announces nothing.
    if (!texts.empty()) {
      DataHolder::LanguagesContainer.AddLanguage(selected, texts);
      Localization::StringsLoaded();
    }
  }
  if (onComplete) onComplete(outcome);
}

}  // namespace ui
