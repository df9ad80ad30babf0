#pragma once

#include "engine/core/task.h"
#include "ui/kit/localization/file_provider.h"
#include "ui/kit/localization/language_info.h"
#include "ui/kit/localization/remote_assets_client.h"

namespace ui {

// The texts and languages that are loaded. Main thread only.
struct DataHolder {
  static inline ui::LanguagesContainer LanguagesContainer;
  static inline std::vector<LanguageInfo> MetaDataLanguageInfos;  // the languages that the game is offered in
  static inline std::string MetaDataVersion;                      // of the texts that the program came with
  static bool HasMetaData() { return !MetaDataLanguageInfos.empty() && !MetaDataVersion.empty(); }
};

// Fills the DataHolder. Loading is synchronous, because the files are small and local.
class DataLoader {
 public:
  static void LoadMetaData();  // no-op if already loaded
  static void LoadLanguageStrings();
  static void SetPreferredLanguage(const std::string& languageId);
  static core::Task<> DownloadFromRemoteAssetsAsync(
      const RemoteAssetsClient& client, std::function<void(const RemoteAssetsClient::Outcome&)> onComplete,
      int32_t requestTimeout);
};

}  // namespace ui
