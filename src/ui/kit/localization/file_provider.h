#pragma once

#include "ui/kit/localization/languages_container.h"

namespace ui {

// What the program came with: the languages it speaks and the version of its texts.
struct MetaData {
  std::vector<std::string> build_time_languages;
  std::string qel_i18n_version;
  bool using_keep_file = false;
};

// Where the back end keeps a newer file of texts, and what is in it.
struct LocalizationInfo {
  std::string url, language;
  int64_t version = 0;
  std::map<std::string, std::string> metadata;
};

// Dotted numbers, two to four of them: 1.2 < 1.2.0 < 1.10. Raises core::Format for anything else.
std::strong_ordering CompareTextVersions(std::string_view a, std::string_view b);

// Reads the files of texts. What is broken is logged and counts as missing.
class FileProvider {
 public:
  static constexpr std::string_view kVersionKey = "qel_i18n_version";

  static std::optional<MetaData> ReadBuiltMetaData();
  static LanguageData ReadBuiltLanguage(const std::string& languageId);
  // Only while it is newer than the texts that the program came with.
  static LanguageData ReadDownloadedLanguage(const std::string& languageId, std::string_view builtVersion);
  static std::optional<LocalizationInfo> ReadDownloadedLanguageMetaData(const std::string& languageId);

  // What the back end sent.
  static std::optional<LocalizationInfo> ParseLocalizationInfo(std::string_view text);
  static bool StoreDownloadedLanguage(const LocalizationInfo& info, std::string_view texts);  // false: broken

  static std::filesystem::path BuiltLanguagesPath();
  static std::filesystem::path DownloadedLanguagePath(const std::string& languageId);
  static std::filesystem::path DownloadedLanguageMetaDataPath(const std::string& languageId);
};

}  // namespace ui
