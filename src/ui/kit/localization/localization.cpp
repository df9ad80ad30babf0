/*
 * Forms the front of the localization: it passes requests on to the loader and the cache of the
 * selected language, and keeps no state of its own apart from the formatter. The loaded data lives
 * in DataHolder, which Reset empties together with the cache.
 */
#include "ui/kit/localization/localization.h"

#include "ui/kit/localization/data_loader.h"
#include "ui/kit/localization/selected_language_cache.h"
#include "ui/kit/localization/token_formatter.h"

namespace ui {

const std::string& Localization::GetSelectedLanguageId() {
  return SelectedLanguageCache::GetSelectedLanguageId();
}
const LanguageInfo* Localization::GetSelectedLanguageInfo() {
  return SelectedLanguageCache::GetSelectedLanguageInfo();
}
LanguageEnum Localization::GetSelectedLanguageEnum() {
  return SelectedLanguageCache::GetSelectedLanguageEnum();
}
std::span<const LanguageInfo> Localization::GetSupportedLanguages() {
  return DataHolder::MetaDataLanguageInfos;
}

core::Task<> Localization::SetPreferredLanguageAsync(std::optional<std::string> languageId,
                                                     std::function<void()> onComplete) {
  DataLoader::LoadMetaData();  // lists the languages, of which one is the default
  DataLoader::SetPreferredLanguage(languageId ? *languageId : GetSelectedLanguageId());
  if (onComplete) onComplete();
  co_return;
}

// Hands on the loader's task. `client` travels as a reference, so it has to stay alive while the
// task runs.
core::Task<> Localization::DownloadFromRemoteAssetsAsync(
    const RemoteAssetsClient& client, std::function<void(const RemoteAssetsClient::Outcome&)> onComplete,
    int32_t requestTimeout) {
  return DataLoader::DownloadFromRemoteAssetsAsync(client, std::move(onComplete), requestTimeout);
}

const ITokenFormatter& Localization::TokenFormatter() {
  static const DefaultTokenFormatter formatter;
  return formatter;
}

// With the list and the version empty, HasMetaData() is false again. Spans from
// GetSupportedLanguages() are invalid afterwards. Subscribers of StringsLoaded stay subscribed.
void Localization::Reset() {
  DataHolder::LanguagesContainer = {};
  DataHolder::MetaDataLanguageInfos.clear();
  DataHolder::MetaDataVersion.clear();
  SelectedLanguageCache::Reset();
}

}  // namespace ui
