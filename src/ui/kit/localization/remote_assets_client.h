#pragma once

#include "engine/core/task.h"
#include "ui/kit/localization/file_provider.h"

namespace ui {

// Fetches corrected texts after a release: a service says where a language's newest file lies.
class RemoteAssetsClient {
 public:
  enum class LocalizationStatus : int32_t {
    SameLanguageDownloaded,
    DifferentLanguageDownloaded,
    Latest,  // the local texts are up to date
    UserCancel,
    NotFound,
    ServerError,
    NetworkError,
    DownloadS3Error,
  };
  struct DownloadInfo {
    std::filesystem::path path;
    std::string language;
  };
  struct Outcome {
    LocalizationStatus status = LocalizationStatus::ServerError;
    std::optional<DownloadInfo> downloaded;
  };

  RemoteAssetsClient(std::string apiUrl, std::string projectName, int64_t buildNumber)
      : _apiUrl(std::move(apiUrl)), _projectName(std::move(projectName)), _buildNumber(buildNumber) {}

  // `isWanted` decides whether a newer file is fetched; if null, it always is. The service has
  // `requestTimeout` seconds to answer. The client may be destroyed before the task ends.
  core::Task<Outcome> DownloadLocalizationFile(std::string languageId,
                                               std::function<bool(const LocalizationInfo&)> isWanted,
                                               int32_t requestTimeout) const;

  std::string GetLocalizationUrl(std::string_view language) const;

 private:
  static constexpr std::string_view Platform = "android";
  const std::string _apiUrl, _projectName;
  const int64_t _buildNumber;
};

}  // namespace ui
