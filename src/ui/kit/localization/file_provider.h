#pragma once

#include "ui/kit/localization/languages_container.h"

namespace ui {

// The languages that the program came with, and the version of their texts.
struct MetaData {
  std::vector<std::string> build_time_languages;
  std::string qel_i18n_version;
  bool using_keep_file = false;
};

// The back end's description of a newer file of texts: where it is and what it contains.
struct LocalizationInfo {
  std::string url, language;
  int64_t version = 0;
  std::map<std::string, std::string> metadata;
};

// Compares versions of two to four dotted numbers: 1.2 < 1.2.0 < 1.10. Throws core::Format for anything else.
std::strong_ordering CompareTextVersions(std::string_view a, std::string_view b);

// Reads the files of texts. Broken files are logged and count as missing.
class FileProvider {
 public:
  static constexpr std::string_view kVersionKey = "qel_i18n_version";

  static std::optional<MetaData> ReadBuiltMetaData();
  static LanguageData ReadBuiltLanguage(const std::string& languageId);
  // Returns the downloaded texts if they are newer than those that the program came with, otherwise none.
  static LanguageData ReadDownloadedLanguage(const std::string& languageId, std::string_view builtVersion);
  static std::optional<LocalizationInfo> ReadDownloadedLanguageMetaData(const std::string& languageId);

  // Reads the back end's answer. Returns nullopt if it is invalid.
  static std::optional<LocalizationInfo> ParseLocalizationInfo(std::string_view text);
  // Returns false if the texts are broken or can't be written.
  static bool StoreDownloadedLanguage(const LocalizationInfo& info, std::string_view texts);

  static std::filesystem::path BuiltLanguagesPath();
  static std::filesystem::path DownloadedLanguagePath(const std::string& languageId);
  static std::filesystem::path DownloadedLanguageMetaDataPath(const std::string& languageId);
};

}  // namespace ui
