/*
 * Reads and stores the JSON files of texts: built ones in the content folder, downloaded ones in
 * the data folder. Reading goes through one helper that answers a failure with an empty record, so
 * callers recognise success by a field that must be filled or by a flag that their check sets.
 * Downloaded texts carry their version as an entry among the texts. That entry is required before
 * a file is stored, and on reading it decides whether the download is used at all.
 */
#include "ui/kit/localization/file_provider.h"

#include "engine/core/fields.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/log.h"
#include "engine/core/text.h"

FIELDS(ui::MetaData, {"build_time_languages", &R::build_time_languages},
       {"qel_i18n_version", &R::qel_i18n_version}, {"using_keep_file", &R::using_keep_file})
FIELDS(ui::LocalizationInfo, {"url", &R::url}, {"language", &R::language}, {"version", &R::version},
       {"metadata", &R::metadata})

namespace ui {
namespace {

namespace fs = std::filesystem;

// Returns the record in the file, or an empty one if the file is missing or broken.
template <class T>
T Read(const fs::path& path, std::string_view failure, auto&& check) {
  // A missing file is passed over without a log entry. A parse error or an exception from `check`
  // is logged, and whatever was read until then is dropped, so the caller gets either a checked
  // record or an empty one.
  try {
    if (const auto text = core::ReadFile(path)) {
      T read = json::Read<T>(json::Parse(*text, path.filename().string()), json::Strict);
      check(read);
      return read;
    }
  } catch (const std::exception& error) {
    logging::Error(failure, {path.string(), error.what()});
  }
  return T();
}

// A part that is no number becomes -1 and fails the test for negative numbers, so "1.x" is
// rejected like "1.-2". The count is tested first, which keeps min() from seeing an empty list.
std::vector<int32_t> ParseTextVersion(std::string_view version) {
  std::vector<int32_t> numbers;
  for (const std::string_view part : core::Split(version, '.'))
    numbers.push_back(core::ParseNumber<int32_t>(part).value_or(-1));
  if (numbers.size() < 2 || numbers.size() > 4 || std::ranges::min(numbers) < 0)
    throw core::Format("\"" + std::string(version) + "\" is no version");
  return numbers;
}

// The result refers to the entry inside `texts`, so it must not outlive them.
const std::string& VersionOf(const LanguageData& texts) {
  const auto version = texts.find(FileProvider::kVersionKey);
  if (version == texts.end() || version->second.empty())
    throw core::Format("Language JSON is incomplete (missing qel_i18n_version)");
  return version->second;
}

}  // namespace

// Vectors compare number by number, and a shorter one comes first if it is the start of the other:
// {1, 2} < {1, 2, 0} < {1, 10}. As plain strings, "1.10" would come before "1.2".
std::strong_ordering CompareTextVersions(std::string_view a, std::string_view b) {
  return ParseTextVersion(a) <=> ParseTextVersion(b);
}

fs::path FileProvider::BuiltLanguagesPath() { return core::Folders::Content() / "texts"; }

fs::path FileProvider::DownloadedLanguagePath(const std::string& languageId) {
  // The id may come from the back end, and it must not lead out of the folder.
  const bool isName = !languageId.empty() && std::ranges::all_of(languageId, [](unsigned char c) {
    // Dots and slashes fail this test, so neither ".." nor an absolute path can get through.
    return std::isalnum(c) || c == '-' || c == '_';
  });
  if (!isName) throw core::Argument("\"" + languageId + "\" is no language");
  return core::Folders::Data() / "RemoteLocalization" / (languageId + ".json");
}

// Builds on the path of the texts, so the id passes the same check, and both files share a folder:
// "de.json" and "de_meta.json".
fs::path FileProvider::DownloadedLanguageMetaDataPath(const std::string& languageId) {
  return DownloadedLanguagePath(languageId).replace_filename(languageId + "_meta.json");
}

std::optional<MetaData> FileProvider::ReadBuiltMetaData() {
  const auto check = [](const MetaData& data) {
    if (data.build_time_languages.empty())
      throw core::Format("MetaData JSON is incomplete (missing build_time_languages)");
    if (data.qel_i18n_version.empty())
      throw core::Format("MetaData JSON is incomplete (missing qel_i18n_version)");
  };
  MetaData data = Read<MetaData>(BuiltLanguagesPath() / "localization_metadata.json",
                                 "Failed to read built MetaData at {0}: {1}", check);
  // The check rejects an empty list, so an empty list here can only mean that the read failed.
  return data.build_time_languages.empty() ? std::nullopt : std::optional(std::move(data));
}

LanguageData FileProvider::ReadBuiltLanguage(const std::string& languageId) {
  LanguageData all;
  std::error_code missing;
  // With the error code, a missing folder gives an empty loop instead of an exception. If two
  // files share a key, the one visited later wins.
  for (const auto& feature : fs::directory_iterator(BuiltLanguagesPath() / languageId, missing))
    for (const auto& [key, text] :
         Read<LanguageData>(feature.path(), "Failed to read built language at {0}: {1}", [](auto&) {}))
      all.insert_or_assign(key, text);
  return all;
}

LanguageData FileProvider::ReadDownloadedLanguage(const std::string& languageId,
                                                  std::string_view builtVersion) {
  // Stays false if the file is missing, lacks its version or has a malformed one, so all these
  // cases end like an old download. Equal versions don't count as newer: against a built "1.2", a
  // downloaded "1.2" is ignored and "1.10" is used.
  bool isNewer = false;
  const auto check = [&](const LanguageData& texts) {
    isNewer = CompareTextVersions(VersionOf(texts), builtVersion) > 0;
  };
  LanguageData texts = Read<LanguageData>(DownloadedLanguagePath(languageId),
                                          "Failed to read downloaded language at {0}: {1}", check);
  if (!isNewer) return {};
  // The version is no text to show, so it must not end up among the keys.
  texts.erase(kVersionKey);
  return texts;
}

std::optional<LocalizationInfo> FileProvider::ReadDownloadedLanguageMetaData(const std::string& languageId) {
  auto info = Read<LocalizationInfo>(DownloadedLanguageMetaDataPath(languageId),
                                     "Failed to read downloaded language MetaData at {0}: {1}", [](auto&) {});
  return info.language.empty() ? std::nullopt : std::optional(std::move(info));
}

std::optional<LocalizationInfo> FileProvider::ParseLocalizationInfo(std::string_view text) {
  try {
    auto info = json::Read<LocalizationInfo>(json::Parse(text, "localization info"), json::Strict);
    // Called only for its check of the id; the path isn't needed here.
    DownloadedLanguagePath(info.language);
    return info;
  } catch (const core::Error& error) {
    logging::Error("[Orvane.Localization.RemoteAssetsClient] Failed to deserialize Localization Info: {0}",
                   {error.what()});
    return std::nullopt;
  }
}

bool FileProvider::StoreDownloadedLanguage(const LocalizationInfo& info, std::string_view texts) {
  try {
    // Throws if the file is broken: once stored, it would count as the latest until the next version is out.
    VersionOf(json::Read<LanguageData>(json::Parse(texts, info.url), json::Strict));
    const fs::path path = DownloadedLanguagePath(info.language);
    fs::create_directories(path.parent_path());
    core::ReplaceFile(path, texts);
    // Written after the texts, so that a failure to store them leaves the old description in
    // place. If this second write throws, the result is false although the new texts are already
    // stored.
    core::ReplaceFile(DownloadedLanguageMetaDataPath(info.language), json::Write(json::From(info), 2));
    return true;
  } catch (const std::exception& error) {
    logging::Error("Failed to keep the texts from {0}: {1}", {info.url, error.what()});
    return false;
  }
}

}  // namespace ui
